#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/pointer.h"
#include "engine/ref.h"

// The registry of component classes, by the names that scene files use, with the fields and operations that
// each class declares. The macros of component.h fill it.
namespace engine {

// Every call that the engine makes to a component. `Call`, the calls' names and the list of those that a
// class overrides are made from this.
#define ENGINE_CALLS(call)                                                                             \
  call(created) call(shown) call(started) call(eachFrame) call(fixedStep) call(lateFrame) call(hidden) \
      call(removed) call(focusChanged) call(pressed) call(released) call(clicked) call(dragged)        \
          call(entered) call(exited) call(overlapBegan) call(overlapEnded)

#define ENGINE_CALL(call) call,
enum class Call { ENGINE_CALLS(ENGINE_CALL) };
#undef ENGINE_CALL

enum class Needed { no, yes };

struct ComponentClass;

// The registry entry of class `T`, which may be only declared so far; null until its COMPONENT line has run.
template <class T>
inline const ComponentClass* classOf = nullptr;

// How a scene field is filled: with a value that is read from text, or with references to named objects or
// components.
struct FieldKind {
  bool (*read)(void* field, std::string_view text) = nullptr;                             // for values
  void (*add)(void* field, void* found, const std::weak_ptr<const int>& life) = nullptr;  // for references
  const ComponentClass* const* wanted = nullptr;  // the class referred to; null: any object
  bool list = false;
  const char* signature = "";  // a function signature that contains the name of the type
  std::string_view form;       // how a value is written, for reports
};

struct SceneField {
  std::string_view name;
  const FieldKind* kind;
  ptrdiff_t offset;  // in bytes, from the start of its component
  Needed needed;
};

// The arguments of an action.
struct ActionInput {
  std::string first, second;
  int texts = 0;
  Pointer pointer;
};

struct SceneAction {
  std::string_view name;
  bool (*takes)(int texts);
  void (*run)(Component& component, const ActionInput& input);
};

bool readValue(std::string_view text, bool& value);
bool readValue(std::string_view text, int& value);
bool readValue(std::string_view text, int64_t& value);
bool readValue(std::string_view text, float& value);
bool readValue(std::string_view text, double& value);
bool readValue(std::string_view text, std::string& value);
bool readValue(std::string_view text, Colour& value);
bool readValue(std::string_view text, Vec2& value);
bool readValue(std::string_view text, Vec3& value);  // one number stands for all three

// How a value is written, for the report of one that could not be read.
template <class T>
inline constexpr std::string_view formOf = "";
template <>
inline constexpr std::string_view formOf<bool> = "true or false";
template <>
inline constexpr std::string_view formOf<int> = "a whole number";
template <>
inline constexpr std::string_view formOf<int64_t> = "a whole number";
template <>
inline constexpr std::string_view formOf<float> = "a number";
template <>
inline constexpr std::string_view formOf<double> = "a number";
template <>
inline constexpr std::string_view formOf<Colour> = "#RRGGBB, #RRGGBBAA, four numbers or a name";
template <>
inline constexpr std::string_view formOf<Vec2> = "one or two numbers";
template <>
inline constexpr std::string_view formOf<Vec3> = "one to three numbers";

std::string misfit(std::string_view text, std::string_view what, std::string_view form);

// How a scene file sets a property of a control: the attribute's name and the operation that takes its value.
// A name alone is an event, to which a scene gives actions; the control calls `object().fire(name)`.
struct Property {
  Property(std::string_view event) : name(event) {}
  template <class Control, class Value>
  Property(std::string_view name, void (Control::*operation)(Value))
      : name(name), form(formOf<std::remove_cvref_t<Value>>) {
    set = [operation](Component& component, std::string_view text) {
      auto& control = static_cast<Control&>(component);
      if constexpr (std::is_convertible_v<std::string_view, Value>) {
        (control.*operation)(text);
      } else {
        std::remove_cvref_t<Value> value{};
        if (!readValue(text, value)) return false;
        (control.*operation)(value);
      }
      return true;
    };
  }

  std::string_view name, form;
  std::function<bool(Component&, std::string_view)> set;
};

struct ComponentClass {
  std::string_view name;
  std::unique_ptr<Component> (*make)() = nullptr;  // null for a base class that cannot stand alone
  void* (*cast)(Component*) = nullptr;
  unsigned calls = 0;              // a bit for each Call it overrides
  mutable bool described = false;  // the first component made lists its fields and actions
  mutable std::vector<SceneField> fields;
  mutable std::vector<SceneAction> actions;
  mutable std::vector<Property> properties;
};

const ComponentClass* findClass(std::string_view name);
const ComponentClass& addClass(ComponentClass added);
std::unique_ptr<Component> makeComponent(const ComponentClass& entry, Object& object);

std::string typeNameIn(std::string_view signature);  // the name of the type `T` in it

// Called by fields and actions while a component is constructed.
void describeField(Component* owner, void* field, std::string_view name, const FieldKind& kind,
                   Needed needed);
void describeAction(const SceneAction& action);
bool describing();

struct Properties {
  Properties(const ComponentClass& of, std::initializer_list<Property> all) { of.properties = all; }
};

template <class T>
concept SceneValue = requires(T& value) {
  readValue(std::string_view(), value);
};

template <class T>
struct FieldTraits {
  using Type = Ref<T>;
  using Target = T;
  static void add(void* field, void* found, const std::weak_ptr<const int>& life) {
    *static_cast<Type*>(field) = Type(static_cast<T*>(found), life);
  }
  static constexpr bool list = false;
};
template <class T>
struct FieldTraits<std::vector<Ref<T>>> {
  using Type = List<T>;
  using Target = T;
  static void add(void* field, void* found, const std::weak_ptr<const int>& life) {
    static_cast<Type*>(field)->emplace_back(static_cast<T*>(found), life);
  }
  static constexpr bool list = true;
};
template <SceneValue T>
struct FieldTraits<T> {
  using Type = T;
};

template <class T>
using FieldOf = typename FieldTraits<T>::Type;

template <class T>
const FieldKind& fieldKind() {
  static const FieldKind kind = [] {
    FieldKind kind;
    kind.signature = __PRETTY_FUNCTION__;
    if constexpr (SceneValue<T>) {
      kind.form = formOf<T>;
      kind.read = [](void* field, std::string_view text) { return readValue(text, *static_cast<T*>(field)); };
    } else {
      using Traits = FieldTraits<T>;
      kind.add = &Traits::add;
      kind.list = Traits::list;
      if constexpr (!std::is_same_v<typename Traits::Target, Object>)
        kind.wanted = &classOf<typename Traits::Target>;
    }
    return kind;
  }();
  return kind;
}

// A member without size before each scene field. Its constructor adds the field to the registry.
template <class T>
struct FieldNote {
  FieldNote(Component* owner, FieldOf<T>* field, std::string_view name, Needed needed) {
    if constexpr (std::is_arithmetic_v<T>) *field = T{};
    if (describing()) describeField(owner, field, name, fieldKind<T>(), needed);
  }
};

struct ActionNote {
  template <class Self, class Operation>
  ActionNote(Self*, std::string_view name, Operation) {
    if (!describing()) return;
    using Text = const std::string&;
    constexpr bool none = std::is_invocable_v<Operation, Self&>;
    constexpr bool pointer = std::is_invocable_v<Operation, Self&, const Pointer&>;
    constexpr bool one = std::is_invocable_v<Operation, Self&, Text>;
    constexpr bool two = std::is_invocable_v<Operation, Self&, Text, Text>;
    static_assert(none || pointer || one || two, "an action takes nothing, one or two texts, or the Pointer");
    describeAction({name, [](int texts) { return texts == 0   ? none || pointer
                                                 : texts == 1 ? one
                                                              : two; },
                    [](Component& component, const ActionInput& input) {
                      [[maybe_unused]] auto& self = static_cast<Self&>(component);
                      if constexpr (two)
                        if (input.texts == 2) return void(Operation()(self, input.first, input.second));
                      if constexpr (one)
                        if (input.texts == 1) return void(Operation()(self, input.first));
                      if constexpr (none) return void(Operation()(self));
                      if constexpr (pointer) return void(Operation()(self, input.pointer));
                    }});
  }
};

template <class T, class Component>
const ComponentClass& known(std::string_view name) {
  ComponentClass entry;
  entry.name = name;
  if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
    entry.make = []() -> std::unique_ptr<engine::Component> { return std::make_unique<T>(); };
  entry.cast = [](engine::Component* component) -> void* { return dynamic_cast<T*>(component); };
#define ENGINE_OVERRIDES(call) \
  if (!std::is_same_v<decltype(&T::call), decltype(&Component::call)>) entry.calls |= 1u << int(Call::call);
  ENGINE_CALLS(ENGINE_OVERRIDES)
#undef ENGINE_OVERRIDES
  const ComponentClass& added = addClass(std::move(entry));
  classOf<T> = &added;
  return added;
}

}  // namespace engine

// ENGINE_EACH(MACRO, (what all share), a, b, c) is MACRO(..., a); MACRO(..., b); MACRO(..., c) without the
// last ";".
#define ENGINE_PARENS ()
#define ENGINE_SCAN(...) ENGINE_SCAN3(ENGINE_SCAN3(ENGINE_SCAN3(ENGINE_SCAN3(__VA_ARGS__))))
#define ENGINE_SCAN3(...) ENGINE_SCAN2(ENGINE_SCAN2(ENGINE_SCAN2(ENGINE_SCAN2(__VA_ARGS__))))
#define ENGINE_SCAN2(...) ENGINE_SCAN1(ENGINE_SCAN1(ENGINE_SCAN1(ENGINE_SCAN1(__VA_ARGS__))))
#define ENGINE_SCAN1(...) __VA_ARGS__
#define ENGINE_EACH(macro, shared, ...) ENGINE_SCAN(ENGINE_STEP(macro, shared, __VA_ARGS__))
#define ENGINE_STEP(macro, shared, name, ...) \
  macro(shared, name) __VA_OPT__(; ENGINE_AGAIN ENGINE_PARENS(macro, shared, __VA_ARGS__))
#define ENGINE_AGAIN() ENGINE_STEP

#define ENGINE_FIRST(first, second) first
#define ENGINE_SECOND(first, second) second
#define ENGINE_FIELD(shared, name)                                                                \
  [[no_unique_address]] engine::FieldNote<ENGINE_FIRST shared> name##Note_{this, &name, #name,    \
                                                                           ENGINE_SECOND shared}; \
  engine::FieldOf<ENGINE_FIRST shared> name
#define ENGINE_ACTION(shared, name)                                                      \
  [[no_unique_address]] engine::ActionNote name##Action_ {                               \
    this, #name, [](auto& self, const auto&... given) -> decltype(self.name(given...)) { \
      return self.name(given...);                                                        \
    }                                                                                    \
  }
