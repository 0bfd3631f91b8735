#pragma once

#include <memory>
#include <stdexcept>
#include <utility>

namespace game {

// One line of a hub: a module whose class the hub only names. Using it before it is made throws.
template <class T>
class Module {
 public:
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!module_)
      throw std::logic_error(std::string("a module is used before it is made: ") + __PRETTY_FUNCTION__);
    return *module_;
  }
  bool made() const { return module_ != nullptr; }

  template <class Made = T, class... Arguments>
  Made& make(Arguments&&... arguments) {
    auto module = std::make_shared<Made>(std::forward<Arguments>(arguments)...);
    module_ = module;
    return *module;
  }

 private:
  std::shared_ptr<T> module_;
};

}  // namespace game
