#pragma once

#include <map>
#include <memory>
#include <optional>
#include <pugixml.hpp>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/inside/actions.h"
#include "engine/inside/registry.h"
#include "engine/object.h"

namespace engine {

class AssetXml;

// The values of a template's parameters in one use of it.
using Parameters = std::map<std::string, std::string, std::less<>>;

// A place in a scene file, to read and to report mistakes at.
struct ScenePlace {
  const AssetXml* file = nullptr;
  pugi::xml_node node;
  const Parameters* parameters = nullptr;  // of the template that it stands in

  // An attribute's text, with the parameter's value in place of each "{name}".
  std::string read(pugi::xml_attribute attribute) const;
  void report(std::string_view fault) const;
};

// The description of an object in the scene files, read once for all objects that are made from it.
struct Plan {
  struct Setting {  // of a control
    size_t component;
    const Property* property;
    std::string text;
    ScenePlace where;
  };
  struct Value {  // of a scene field
    std::string name, text;
    ScenePlace where;
    mutable bool used = false;  // by a field
  };
  struct Event {
    std::string name;
    std::vector<Action> actions;
    ScenePlace where;
  };
  struct Child {
    const Plan* plan;
    int file;  // which of the files that describe this object holds it: 0 is the outermost
  };

  ScenePlace where;
  std::string name;
  bool hidden = false;
  int templates = 0;  // how many templates, one inside the other, it is made from
  Vec3 place, turn, scale{1, 1, 1};
  Box box;
  Touching touching = Touching::usual;
  std::vector<const ComponentClass*> classes;
  std::vector<Setting> settings;
  std::vector<Value> values;
  std::vector<Event> events;
  std::vector<Child> children;
  mutable bool checked = false;  // whether `values` were checked against the components' fields
};

// The scene files, templates and styles of the asset folder.
class Library {
 public:
  Library();
  ~Library();

  bool hasScene(std::string_view name) const;
  // Reads a file of a scene, unless that has been done, and returns the names of those that it includes.
  std::vector<std::string> readScene(std::string_view name);
  // The objects at the top of a scene.
  std::vector<Plan::Child> plansOf(std::string_view scene);

  const Plan* findTemplate(std::string_view name);
  std::optional<Colour> findColour(std::string_view name) const;
  // The same plan with a scope of its own, so that names inside it do not clash with those outside.
  const Plan* apart(const Plan& plan);

 private:
  struct Draft;
  struct Template {
    const AssetXml* file;
    pugi::xml_node root;
    Parameters parameters;  // with their default values
  };
  // A scene file or template that is being read, and the one that led to it. None may lead to itself.
  struct Open {
    pugi::xml_node root;
    const Open* from = nullptr;

    bool has(pugi::xml_node other) const { return root == other || (from && from->has(other)); }
  };

  void readTemplates();
  void readStyles();
  void addTemplate(const AssetXml& file, pugi::xml_node node);
  const AssetXml& file(const std::string& name);
  ScenePlace inside(const Template& used, Parameters given);
  Plan* planOf(const ScenePlace& element, const Open& open);
  void collect(const ScenePlace& element, Draft& draft, int depth, const Open& open);
  void addChildren(const ScenePlace& parent, int depth, const Open& open, std::vector<Plan::Child>& children);
  void addStyle(std::string_view name, const ScenePlace& where, Draft& draft);

  std::map<std::string, std::unique_ptr<AssetXml>> files_;
  std::map<std::string, Template, std::less<>> templates_;
  std::map<std::string, ScenePlace, std::less<>> styles_;
  std::map<std::string, Colour, std::less<>> colours_;
  std::set<Parameters> parameters_;
  std::map<std::pair<size_t, const Parameters*>, std::unique_ptr<Plan>> plans_;
  std::map<const Plan*, std::unique_ptr<Plan>> apart_;
};

// Whether an attribute of that name already has a meaning for the object itself.
bool isOwnAttribute(const Plan& plan, std::string_view name);

Library& library();
// Called at the start of a program, before any object is made: forgets what was read from another asset
// folder.
void renewLibrary();

}  // namespace engine
