#pragma once

#include <cstdint>
#include <span>

#include "data/durations.h"

namespace game::server {

// A place of the world map. Every battlefield has all of these places.
struct Place {
  const char *key, *nation, *icon;  // the land's nation, or ""; the name of the place's picture
  int x, y;                         // these decide how long marches take
  const char *type, *gives;         // "base", "normal" or "rally"; a good, a bonus or "weapon"
  int points;
  int percent;    // of a bonus
  int64_t stock;  // of a good
};
std::span<const Place> places();

constexpr int64_t weaponEvery = 8 * hourMs;  // between two weapons that a place gives its owner

}  // namespace game::server
