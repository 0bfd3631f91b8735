#include "engine/pointer.h"

#include "engine/inside/input.h"

namespace engine {

const Pointer& pointer() { return input().pointer(); }
void forgetTap() { input().forgetTap(); }
const std::vector<Touch>& touches() { return input().touches(); }
const Keys& keys() {
  static const Keys keys;
  return keys;
}

bool Keys::held(std::string_view name) const { return !input().edited() && input().held().contains(name); }
float Keys::axis(std::string_view name) const {
  const bool across = name == "Horizontal";
  return float(held(across ? "right" : "up")) - float(held(across ? "left" : "down"));
}

}  // namespace engine
