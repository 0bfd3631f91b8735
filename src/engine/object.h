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

// What an effect lays over an object and all below it, without touching the object's own values.
struct Overlay {
  Vec3 offset, turn;
  Vec3 scale{1, 1, 1};
  float opacity = 1;
  friend bool operator==(const Overlay&, const Overlay&) = default;
};

enum class Keep { place, numbers };

// What the pointer does with an object: `pass` lets it through all of it, `see` shows the object what nothing
// in front took and goes on to what lies behind.
enum class Touching { usual, pass, see };

// One thing of the scene: a name, a place, a size, others below it, and components that give it life.
class Object final {
 public:
  explicit Object(std::string name = {});
  ~Object();
  Object(const Object&) = delete;

  const std::string& name() const { return name_; }

  void show();
  void hide();
  void show(bool yes) { yes ? show() : hide(); }
  bool isOn() const { return on_; }            // its own switch
  bool isVisible() const { return visible_; }  // and all its parents'

  Ref<Object> parent() const;
  List<Object> children() const;  // hidden ones too; safe to walk while removing
  int order() const;              // among its siblings
  void setOrder(int order);
  void putUnder(Object& parent, Keep keep = Keep::place);
  void remove();  // out of its parent at once, deleted at the end of the frame

  // Looks below, not inside copies of templates; "cavalryUI/icon" steps into one.
  Ref<Object> find(std::string_view name) const;

  // The component of that class; `get` throws when there is none.
  template <class T>
  Ref<T> get() const;
  template <class T>
  Ref<T> maybe() const;

  // Runs an operation that a component here or further up lists in its ACTIONS.
  void call(std::string_view action);
  void call(std::string_view action, std::string_view text);
  void call(std::string_view action, std::string_view text, std::string_view second);

  // Runs what the scene gave to an event of this object, such as "press" or "end".
  void fire(std::string_view event);
  void fire(std::string_view event, const Pointer& pointer);

  // Places mean the object's middle; x right, y up, z depth.
  Vec3 position() const;  // in the world
  void setPosition(Vec3 position);
  Vec3 local() const;  // from the parent's middle
  void setLocal(Vec3 local);
  Vec2 place() const { return {place_.x, place_.y}; }  // from where `at` ties it to its parent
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
  void move(Vec3 way);                               // along the world
  void moveOwn(Vec3 way);                            // along itself
  void turnTowards(Vec3 direction, double radians);  // by that much at most

  Vec2 size() const;     // as laid out
  Vec2 inside() const;   // less its margins
  Vec2 ownSize() const;  // as set by scene or code, else as laid out
  void setSize(Vec2 size);
  const Box& box() const { return box_; }
  void setBox(const Box& box);

  void setOverlay(const Overlay& overlay) { overlay_ = overlay; }
  const Overlay& overlay() const { return overlay_; }

  // The engine's own view of it, without new references.
  const std::vector<std::unique_ptr<Component>>& components() const { return components_; }
  const std::vector<std::unique_ptr<Object>>& below() const { return children_; }
  void* component(const ComponentClass* wanted) const;
  template <class T>
  T* exactly() const;  // of that very class, or null
  Pose pose() const;   // in its parent, with what effects lay over it
  Touching touching() const { return touching_; }
  const Plan* plan() const { return plan_; }

 private:
  friend class Scene;
  friend class Layout;
  friend class Builder;
  friend std::weak_ptr<const int> lifeOf(const Object&);
  friend Object* lookUp(Object& from, std::string_view name, std::string& fault);

  [[noreturn]] void hasNone(const char* signature) const;
  bool isBelow(const Object& other) const;  // also true for `other` itself
  std::unique_ptr<Object> takeOut();
  void appear();
  void vanish();
  void markShown(std::vector<Component*>& told);
  void markHidden(std::vector<Component*>& told);
  void endComponents();
  void listComponents(std::vector<Component*>& all) const;
  void moveHome(Copy* home);
  Pose world() const;

  std::string name_;
  Object* parent_ = nullptr;
  std::vector<std::unique_ptr<Object>> children_;
  std::vector<std::unique_ptr<Component>> components_;
  std::shared_ptr<const int> life_;
  Copy* home_ = nullptr;                       // where its name belongs
  std::vector<std::unique_ptr<Copy>> copies_;  // those that it is the root of, the innermost first

  bool on_ = true, visible_ = false;
  bool waiting_ = false;  // still being made: nothing here becomes visible
  bool removed_ = false;

  Vec3 place_, turn_;
  Vec3 scale_{1, 1, 1};
  Vec2 size_, tied_;      // laid out: its size, and where its middle stands when `place` is nothing
  unsigned laidOut_ = 0;  // in which layout
  Box box_;
  Touching touching_ = Touching::usual;
  const Plan* plan_ = nullptr;  // what scene files say of it
  Overlay overlay_;
};

}  // namespace engine
