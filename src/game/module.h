#pragma once

#include <memory>
#include <stdexcept>
#include <utility>

namespace game {

// A module of a hub, whose class the hub only declares. Throws when it is used before `make`.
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
