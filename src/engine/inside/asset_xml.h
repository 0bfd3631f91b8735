#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "engine/inside/registry.h"

namespace engine {

// An XML file among the assets. Mistakes in it are reported with their line and the rest is used.
class AssetXml {
 public:
  explicit AssetXml(std::string name);
  AssetXml(std::string name, std::string text);

  pugi::xml_node root() const { return document_.document_element(); }
  void report(pugi::xml_node where, std::string_view fault) const;

  // Reads the attribute when it is there, with the `readValue` for its kind.
  template <class Value>
  void read(pugi::xml_node node, const char* attribute, Value& value) const {
    const auto found = node.attribute(attribute);
    if (found && !readValue(std::string_view(found.value()), value))
      report(node, misfit(found.value(), attribute, formOf<Value>));
  }

  // Reports every attribute of the node that is not among these.
  void expectOnly(pugi::xml_node node, const std::vector<std::string_view>& attributes) const;

 private:
  void reportAt(ptrdiff_t offset, std::string_view fault) const;

  std::string name_, text_;
  pugi::xml_document document_;
};

}  // namespace engine
