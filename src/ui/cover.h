#pragma once

#include <cstdint>
#include <string_view>

#include "game/hubs.h"

namespace game {

// Covers something that cannot be used now, says why, and swallows taps on it.
//
//   <panel ...> ... <use template="Cover" name="cover"/></panel>
//   if (level < needed) cover->waitForPalace(needed);
//   else if (left > 0)  cover->rest(left);
//   else                cover->lift();
class Cover : public GameComponent {
 public:
  SCENE(Image, sign);
  SCENE(Text, reason);

  void pressed(Pointer) override {}  // swallows the tap
  void clicked(Pointer) override {}

  void lift() { hide(); }
  void darken() { cover("none", ""); }  // without a reason, as for what only a later step unlocks
  void lock(std::string_view why);
  void waitForPalace(int64_t level);
  void rest(int64_t left);  // milliseconds
  void rest(std::string_view why);

 private:
  void cover(std::string_view picture, std::string_view why);
};

}  // namespace game
