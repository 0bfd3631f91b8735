#pragma once

#include "engine/inside/registry.h"
#include "engine/object.h"

namespace engine {

// The tree of all objects; makes the engine's calls to their components in each frame.
class Scene {
 public:
  Scene();
  ~Scene();

  // Finds an object anywhere, hidden ones included, but not inside copies of templates; "cavalryUI/icon"
  // steps into one.
  Ref<Object> find(std::string_view name) const { return root_->find(name); }

  // All objects of that name that scene files hold outside templates, in the order they were made.
  List<Object> findAll(std::string_view name) const;

  // The parent of all other objects; never drawn itself.
  Object& root() { return *root_; }

  // Removes all objects and makes those of the scene `name`.
  void enter(std::string_view name);
  void clear();

  Ref<Object> make(const Plan& plan, Object& parent, bool on);
  void deleteLater(std::unique_ptr<Object> removed);
  void deleteRemoved();

  // Calls `started` on the components that have become visible and have not had it.
  void start();
  // Makes one of the frame's calls on every visible component, after `start()`.
  void tellAll(Call call);
  void tellFocus(bool focused);
  // Calls `started` and `eachFrame` on what has become visible since this frame's `eachFrame`.
  void catchUp();
  void advanceControls(double seconds);

 private:
  template <class Wanted>
  std::vector<Component*> visible(Wanted&& wanted) const;

  std::unique_ptr<Object> root_;
  std::vector<std::unique_ptr<Object>> removed_;
};

Scene& scene();

// Both add a last child to `parent`; the child is on or off like its original.
Ref<Object> make(std::string_view name, Object& parent);  // from a template
Ref<Object> copy(const Object& object, Object& parent);   // from the element it was made from

// The colour to which assets/styles.xml gives this name.
Colour colourNamed(std::string_view name);

// A scene that is being loaded: its files are read over several frames, then it waits for `allowSwitch()` and
// replaces the present scene at the end of that frame.
class SceneLoad {
 public:
  double progress() const;  // 0..1; waits at 0.9
  void allowSwitch();
  bool done() const { return progress() == 1; }

  struct State;

 private:
  friend SceneLoad loadScene(std::string_view name);
  std::shared_ptr<State> state_;
};
SceneLoad loadScene(std::string_view name);
void continueLoading();  // called once a frame; does nothing unless a scene is being loaded

}  // namespace engine
