#pragma once

#include <memory>

namespace engine {

template <auto release>
struct Releases {
  template <class T>
  void operator()(T* thing) const {
    release(thing);
  }
};

// What a C library made, and the function that takes it back.
template <class T, auto release>
using Owned = std::unique_ptr<T, Releases<release>>;

}  // namespace engine
