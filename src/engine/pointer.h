#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/maths.h"

namespace engine {

class Object;

// The mouse, or the first finger.
struct Pointer {
  Vec3 at;  // a screen point of depth 0
  bool down = false;
  bool wentDown = false;  // in this frame
  int wheel = 0;          // -1, 0, 1
};

struct Touch {
  Vec3 at;
  Vec3 moved;  // since the last frame
  bool moving = false;
};

// What is held on the keyboard; quiet while a field is edited.
class Keys {
 public:
  bool held(std::string_view name) const;   // "space", "a"
  float axis(std::string_view name) const;  // "Horizontal", "Vertical": -1..1 from the arrow keys
};

const Pointer& pointer();
const std::vector<Touch>& touches();
const Keys& keys();

bool isUsable(const Object& object);  // false on a control that is switched off
bool reacts(const Object& object);    // to a press, a click or a drag, and is usable

// The screen has changed by itself, as when an answer comes: the tap that has begun, and the second one of a
// double tap, were meant for what was there before, and click nothing.
void forgetTap();

// The point of the screen where a finger finds it, as near to its middle as may be; nothing when all of it is
// covered. What stands in `glass` covers nothing.
std::optional<Vec2> pointInReach(const Object& object, const Object& glass);

}  // namespace engine
