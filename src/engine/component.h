#pragma once

#include "engine/inside/registry.h"
#include "engine/object.h"
#include "engine/pointer.h"
#include "engine/signal.h"

namespace engine {

class Text;
class Image;
class Button;
class Slider;
class InputField;
class Scroll;
class ScrollBar;
class Camera;
class Layer;
class Footprint;
class Animation;
class Particles;
class Trail;
class Speaker;

class Control;
class Routine;
class Running;

// A part of an object's behaviour. The engine calls the virtual functions; other code may call them too, also
// on hidden objects. An exception ends only the call that threw it.
class Component : public Receiver {
 public:
  Component();
  virtual ~Component();
  Component(const Component&) = delete;

  virtual void created() {}    // once, when its whole scene or template has been made; on hidden objects too
  virtual void shown() {}      // each time the object becomes visible
  virtual void started() {}    // once, before the first frame in which the object is visible
  virtual void eachFrame() {}  // each frame; this and the next two only while visible
  virtual void fixedStep() {}
  virtual void lateFrame() {}
  virtual void hidden() {}   // each time the object stops being visible
  virtual void removed() {}  // once, right before deletion
  virtual void focusChanged(bool) {}

  virtual void pressed(Pointer) {}
  virtual void released(Pointer) {}
  virtual void clicked(Pointer) {}
  virtual void dragged(Pointer) {}
  virtual void entered(Pointer) {}
  virtual void exited(Pointer) {}
  virtual void overlapBegan(Object&) {}  // when this object's `Footprint` and the other's overlap
  virtual void overlapEnded(Object&) {}

  Object& object() const;
  void show() { object().show(); }
  void hide() { object().hide(); }
  void show(bool yes) { object().show(yes); }
  bool isOn() const { return object().isOn(); }
  bool isVisible() const { return object().isVisible(); }
  template <class T>
  Ref<T> get() const {
    return object().get<T>();
  }
  template <class T>
  Ref<T> maybe() const {
    return object().maybe<T>();
  }

  // Runs the first step of the routine now and one more each frame, also while the object is hidden.
  Running start(Routine routine);

  // For the engine only.
  bool gets(Call call) const { return class_ && class_->calls >> int(call) & 1; }
  bool ended() const { return ended_; }  // the object is removed: only `hidden` and `removed` may follow
  const ComponentClass* classEntry() const { return class_; }
  Control* control() const { return control_; }
  template <class Do>
  void guard(Call call, Do&& run) {
    try {
      run();
    } catch (...) {
      reportThrown(call);
    }
  }

 private:
  friend class Object;
  friend class Scene;
  friend class Builder;
  friend std::weak_ptr<const int> lifeOf(const Component&);
  friend std::unique_ptr<Component> makeComponent(const ComponentClass& entry, Object& object);

  void reportThrown(Call call) const;
  void end();

  Object* object_;
  const ComponentClass* class_ = nullptr;
  Control* control_ = nullptr;
  bool wasShown_ = false, wasStarted_ = false, ended_ = false;
  int lastFrame_ = -1;
};

template <class T>
Ref<T> Object::maybe() const {
  return Ref<T>(static_cast<T*>(component(classOf<T>)), life_);
}
template <class T>
T* Object::exactly() const {
  for (auto& component : components_)
    if (component->classEntry() == classOf<T> && classOf<T>) return static_cast<T*>(component.get());
  return nullptr;
}
template <class T>
Ref<T> Object::get() const {
  if (auto found = maybe<T>()) return found;
  throwMissing(__PRETTY_FUNCTION__);
}

}  // namespace engine

// Makes a class known to scene files. Belongs in the class's .cpp.
#define COMPONENT(Type) \
  static const engine::ComponentClass& known##Type = engine::known<Type, engine::Component>(#Type)

// Follows COMPONENT in the .cpp of a control: the attributes and events that it adds to scene files.
//   PROPERTIES(Text, {"text", &Text::setText}, {"bold", &Text::setBold});
#define PROPERTIES(Type, ...) static const engine::Properties propertiesOf##Type(known##Type, {__VA_ARGS__})

// Fields that the scene fills by name when the component is made:
//   SCENE(Text, title, total);
//   SCENE(int, lines) = 3;
#define SCENE(Type, ...) ENGINE_EACH(ENGINE_FIELD, (Type, engine::Needed::yes), __VA_ARGS__)
// Like SCENE, for fields that may stay empty. They are searched only below the component's own object, unless
// the scene file names another one.
#define SCENE_MAYBE(Type, ...) ENGINE_EACH(ENGINE_FIELD, (Type, engine::Needed::no), __VA_ARGS__)

// Operations that controls of the scene may name. Each takes nothing, one or two texts, or the Pointer.
#define ACTIONS(...) ENGINE_EACH(ENGINE_ACTION, (), __VA_ARGS__)
