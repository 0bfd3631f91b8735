#pragma once

#include "engine/inside/registry.h"
#include "engine/object.h"

namespace engine {

// All objects that live at one time, and the calls that they get in a frame.
class Scene {
 public:
  Scene();
  ~Scene();

  // Everywhere, hidden objects included, but not inside copies of templates; "cavalryUI/icon" steps into one.
  Ref<Object> find(std::string_view name) const { return root_->find(name); }

  // All of that name that scene files hold outside templates, in the order they were made.
  List<Object> findAll(std::string_view name) const;

  // Above all others and never drawn itself.
  Object& root() { return *root_; }

  // Removes everything and makes the objects of that scene.
  void enter(std::string_view name);
  void clear();

  Ref<Object> make(const Plan& plan, Object& parent, bool on);
  void bury(std::unique_ptr<Object> removed);
  void deleteRemoved();

  // `started` for what has become visible.
  void start();
  // One of the frame's calls for every visible component; `start` comes first.
  void tellAll(Call call);
  void tellFocus(bool focused);
  // `started` and `eachFrame` for whatever has become visible since.
  void catchUp();
  void advanceControls(double seconds);

 private:
  template <class Wanted>
  std::vector<Component*> visible(Wanted&& wanted) const;

  std::unique_ptr<Object> root_;
  std::vector<std::unique_ptr<Object>> removed_;
};

Scene& scene();

// Adds a last child that is on or off like its original.
Ref<Object> make(std::string_view name, Object& parent);  // from a template
Ref<Object> copy(const Object& object, Object& parent);   // from the element it was made from

// The colour to which assets/styles.xml gives this name.
Colour colourNamed(std::string_view name);

// A scene on its way: it is read over several frames, then waits to be let in at a frame's end.
class SceneLoad {
 public:
  double progress() const;  // 0..1; waits at 0.9
  void letIn();
  bool done() const { return progress() == 1; }

  struct State;

 private:
  friend SceneLoad loadScene(std::string_view name);
  std::shared_ptr<State> state_;
};
SceneLoad loadScene(std::string_view name);
void goOnLoading();  // the frame's share of it

}  // namespace engine
