#pragma once

#include <algorithm>
#include <iterator>
#include <stdexcept>
#include <string>
#include <string_view>

namespace game {

// A kind of battle, and the rules that apply to it.
struct BattleMode {
  std::string_view name;
  bool takesStamina = false, movesHonour = false;
  bool bringsLoot = false;  // also scrolls and materials
  bool robs = false;        // the loot is taken from the other player
  bool canRevenge = false;  // the attacked player, or their brotherhood, may strike back
  bool hasNext = false;     // the player may ask for another opponent
};
inline constexpr BattleMode battleModes[] = {
    {.name = "normal",
     .takesStamina = true,
     .movesHonour = true,
     .bringsLoot = true,
     .robs = true,
     .canRevenge = true,
     .hasNext = true},
    {.name = "target", .takesStamina = true, .movesHonour = true, .bringsLoot = true, .robs = true},
    {.name = "arena"},
    {.name = "campaign", .bringsLoot = true, .hasNext = true},
    {.name = "broWar", .movesHonour = true, .bringsLoot = true, .hasNext = true},
    {.name = "expedition", .bringsLoot = true}};

inline const BattleMode& battleMode(std::string_view name) {
  const auto* mode = std::ranges::find(battleModes, name, &BattleMode::name);
  if (mode == std::end(battleModes))
    throw std::invalid_argument("nobody fights in mode " + std::string(name));
  return *mode;
}

// False for names that are no mode: a report or a chest may have one.
inline bool isRaid(std::string_view name) {
  return std::ranges::any_of(battleModes, [&](const auto& mode) { return mode.robs && mode.name == name; });
}

}  // namespace game
