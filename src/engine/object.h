#pragma once

#include <string>
#include <string_view>

#include "engine/inside/layout.h"
#include "engine/inside/names.h"
#include "engine/inside/pose.h"
#include "engine/maths.h"
#include "engine/ref.h"

namespace engine {

struct ComponentClass;
struct Plan;
struct Pointer;

// What an effect does to an object and all below it: offset and turn are added, scale and opacity multiply.
// The object's own values stay as they are.
struct Overlay {
  Vec3 offset, turn;
  Vec3 scale{1, 1, 1};
  float opacity = 1;
  friend bool operator==(const Overlay&, const Overlay&) = default;
};

enum class Keep { place, numbers };

// How an object takes the pointer's events: `pass` lets them through it and all below it; `see` gives it
// those that nothing in front took, and what lies behind gets them, too.
enum class Touching { usual, pass, see };

// A node of the scene tree: a name, a place, a size, child objects, and components that give it its
// behaviour.
class Object final {
 public:
  explicit Object(std::string name = {});
  ~Object();
  Object(const Object&) = delete;

  const std::string& name() const { return name_; }

  void show();
  void hide();
  void show(bool yes) { yes ? show() : hide(); }
  bool isOn() const { return on_; }            // its own switch, whatever its parents' say
  bool isVisible() const { return visible_; }  // switched on, and so are all its parents

  Ref<Object> parent() const;
  List<Object> children() const;  // hidden ones too; safe to walk while removing
  int order() const;              // among its siblings
  void setOrder(int order);
  void putUnder(Object& parent, Keep keep = Keep::place);
  void remove();  // out of its parent at once, deleted at the end of the frame

  // Finds an object below this one, but not inside copies of templates; "cavalryUI/icon" steps into one.
  Ref<Object> find(std::string_view name) const;

  // The object's component of class `T`. Without one, `get` throws and `maybe` returns an empty Ref.
  template <class T>
  Ref<T> get() const;
  template <class T>
  Ref<T> maybe() const;

  // Runs an operation that a component of this object, or of one above it, lists in its ACTIONS.
  void call(std::string_view action);
  void call(std::string_view action, std::string_view text);
  void call(std::string_view action, std::string_view text, std::string_view second);

  // Runs the actions that the scene file gives to an event of this object, such as "press" or "end".
  void fire(std::string_view event);
  void fire(std::string_view event, const Pointer& pointer);

  // Positions are those of the object's middle; x right, y up, z depth.
  Vec3 position() const;  // in the world
  void setPosition(Vec3 position);
  Vec3 local() const;  // from the parent's middle
  void setLocal(Vec3 local);
  Vec2 place() const { return {place_.x, place_.y}; }  // offset from its `at` point in the parent
  void setPlace(Vec2 place);
  float z() const { return place_.z; }
  void setZ(float z);
  Vec3 turn() const { return turn_; }  // degrees, 0..360, about x, then y, then z
  void setTurn(Vec3 degrees);
  Vec3 scale() const { return scale_; }
  void setScale(Vec3 scale);
  void setScale(float scale) { setScale({scale, scale, scale}); }
  Vec3 forward() const;                              // where its own +x points in the world
  Vec3 right() const;                                // where its own -y points
  void move(Vec3 way);                               // along the world's axes
  void moveOwn(Vec3 way);                            // along its own axes
  void turnTowards(Vec3 direction, double radians);  // by at most that angle

  Vec2 size() const;     // as laid out
  Vec2 inside() const;   // the size less its margins
  Vec2 ownSize() const;  // as set by scene or code, else as laid out
  void setSize(Vec2 size);
  const Box& box() const { return box_; }
  void setBox(const Box& box);

  void setOverlay(const Overlay& overlay) { overlay_ = overlay; }
  const Overlay& overlay() const { return overlay_; }

  // For the engine only: plain pointers, which cost less than a Ref.
  const std::vector<std::unique_ptr<Component>>& components() const { return components_; }
  const std::vector<std::unique_ptr<Object>>& below() const { return children_; }
  void* component(const ComponentClass* wanted) const;
  template <class T>
  T* exactly() const;  // of exactly this class, or null
  Pose pose() const;   // relative to the parent, with the `overlay`
  Touching touching() const { return touching_; }
  const Plan* plan() const { return plan_; }

 private:
  friend class Scene;
  friend class Layout;
  friend class Builder;
  friend std::weak_ptr<const int> lifeOf(const Object&);
  friend Object* lookUp(Object& from, std::string_view name, std::string& fault);

  [[noreturn]] void throwMissing(const char* signature) const;
  bool isBelow(const Object& other) const;  // also true for `other` itself
  std::unique_ptr<Object> takeOut();
  void appear();
  void vanish();
  void markShown(std::vector<Component*>& told);
  void markHidden(std::vector<Component*>& told);
  void endComponents();
  void listComponents(std::vector<Component*>& all) const;
  void moveToScope(Copy* home);
  Pose world() const;

  std::string name_;
  Object* parent_ = nullptr;
  std::vector<std::unique_ptr<Object>> children_;
  std::vector<std::unique_ptr<Component>> components_;
  std::shared_ptr<const int> life_;
  Copy* scope_ = nullptr;                      // the scope of its name
  std::vector<std::unique_ptr<Copy>> scopes_;  // the scopes whose root it is, the innermost first

  bool on_ = true, visible_ = false;
  bool beingMade_ = false;  // still being made: nothing here becomes visible
  bool removed_ = false;

  Vec3 place_, turn_;
  Vec3 scale_{1, 1, 1};
  Vec2 size_, anchor_;         // from the layout: its size, and its middle when `place` is (0, 0)
  unsigned layoutNumber_ = 0;  // number of the layout that set these two
  Box box_;
  Touching touching_ = Touching::usual;
  const Plan* plan_ = nullptr;  // its description in the scene files
  Overlay overlay_;
};

}  // namespace engine
