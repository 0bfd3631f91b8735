#pragma once

#include <algorithm>
#include <iterator>
#include <stdexcept>
#include <string>
#include <string_view>

namespace game {

// The ways to fight, and what each is about.
struct BattleMode {
  std::string_view name;
  bool takesStamina = false, movesHonour = false;
  bool bringsLoot = false;  // scrolls and materials, too
  bool robs = false;        // what it brings was another player's
  bool canRevenge = false;  // who was attacked, or his brotherhood
  bool hasNext = false;     // another opponent may be asked for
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

// A report or a chest may name none of them.
inline bool isRaid(std::string_view name) {
  return std::ranges::any_of(battleModes, [&](const auto& mode) { return mode.robs && mode.name == name; });
}

}  // namespace game
