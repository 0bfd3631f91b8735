#pragma once

#include <memory>
#include <vector>

namespace engine {

class Object;
class Component;

// Expires when the object, or the object of the component, is deleted.
std::weak_ptr<const int> lifeOf(const Object& object);
std::weak_ptr<const int> lifeOf(const Component& component);

[[noreturn]] void usedEmptyRef(const char* signature);

// Points to an object or a component of the scene and is empty once that is gone. Using an empty one throws.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T& it) : it_(&it), life_(lifeOf(it)) {}
  Ref(T* it) {
    if (it) *this = Ref(*it);
  }
  Ref(T* it, std::weak_ptr<const int> life) : it_(it), life_(std::move(life)) {}
  template <class Derived>
  requires std::is_convertible_v<Derived*, T*> Ref(const Ref<Derived>& other)
      : it_(other.it_), life_(other.life_) {}

  explicit operator bool() const { return it_ && !life_.expired(); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!*this) usedEmptyRef(__PRETTY_FUNCTION__);
    return *it_;
  }
  T* orNull() const { return *this ? it_ : nullptr; }

  friend bool operator==(const Ref& a, const Ref& b) { return a.orNull() == b.orNull(); }

 private:
  template <class>
  friend class Ref;
  T* it_ = nullptr;
  std::weak_ptr<const int> life_;
};

template <class T>
using List = std::vector<Ref<T>>;

}  // namespace engine
