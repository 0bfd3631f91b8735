#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/maths.h"

namespace engine {

class Object;

// How far a finger may slip during a tap, in screen units: a good millimetre on a phone. Beyond it is a drag.
constexpr float tapSlip = 14;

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

// The keys that are held down; none while a text field is edited.
class Keys {
 public:
  bool held(std::string_view name) const;   // "space", "a"
  float axis(std::string_view name) const;  // "Horizontal", "Vertical": -1..1 from the arrow keys
};

const Pointer& pointer();
const std::vector<Touch>& touches();
const Keys& keys();

bool isUsable(const Object& object);  // false for a control with `usable` off
bool reacts(const Object& object);    // whether it is usable and has a reaction to a press, click or drag

// Called when the screen changes without a tap, as when an answer arrives. A tap that has begun, and the
// second one of a double tap, were meant for the old screen: they will click nothing.
void forgetTap();

// A screen point at which a finger hits the object, as near to its middle as possible; nothing when all of it
// is covered. `seeThrough` and all below it are ignored, as if they covered nothing.
std::optional<Vec2> pointInReach(const Object& object, const Object& seeThrough);

}  // namespace engine
