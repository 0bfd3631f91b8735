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

// A `unique_ptr` to something that a C library made, and that its function `release` frees.
template <class T, auto release>
using Owned = std::unique_ptr<T, Releases<release>>;

}  // namespace engine
