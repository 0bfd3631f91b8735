#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/maths.h"

namespace engine {

// A named picture, defined in assets/sprites.xml. `sprite(name)` never fails: a missing one draws a
// placeholder with its name, "none" and the empty name draw nothing.
class Sprite {
 public:
  Sprite() = default;
  const std::string& name() const;
  Vec2 size() const;
  bool empty() const { return !picture_; }
  friend bool operator==(const Sprite&, const Sprite&) = default;

  struct Picture;  // private to the painter
  const Picture* picture() const { return picture_; }

 private:
  friend Sprite sprite(std::string_view name);
  const Picture* picture_ = nullptr;
};

Sprite sprite(std::string_view name);
bool hasSprite(std::string_view name);
std::vector<std::string> spriteNames();  // of assets/sprites.xml, patterns such as "{1..6}" written out

}  // namespace engine
