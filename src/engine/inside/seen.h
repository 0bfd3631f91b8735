#pragma once

#include "engine/control.h"

namespace engine {

// One visible object as it stands on the screen.
struct Seen {
  Object* object;
  Affine place;  // from units around its middle to the screen
  Affine world;  // from the scene's units to the screen
  float opacity;
  float grown;  // factor by which effects enlarge it
  int clip;     // number in the list of the object that clips it; -1: none
};

// All objects that layers show, the farthest first. A clipped one comes after the object that clips it.
std::vector<Seen> seenObjects();

void drawScene(Painter& painter);

std::array<Vec2, 4> cornersOf(const Seen& seen);  // top left, top right, bottom right, bottom left
std::optional<Vec2> inUnitsOf(const Affine& place, Vec2 screen);  // nothing when `place` is flattened
std::optional<Vec2> middleOnScreen(const Object& object);         // nothing when no layer shows it
bool covers(const Seen& seen, Vec2 size, Vec2 screen);            // with that size around its middle
bool isCutOff(const std::vector<Seen>& all, const Seen& seen, Vec2 screen);

}  // namespace engine
