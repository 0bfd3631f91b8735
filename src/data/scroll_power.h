#pragma once

#include <cstdint>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// A scroll's power starts at 0 and grows with each activation, until it is complete at 100.

int scrollPowerToQuality(int64_t power);   // 1 to 5, the qualities White to Orange
int scrollPowerToStar(int64_t power);      // within its quality, 0 to 5
int64_t getScrollPowerInc(int64_t power);  // how much the next activation adds; 0 when complete
constexpr int64_t completeScrollPower = 100;

// What one activation takes at a scroll's quality.
struct ScrollNeeds {
  int copies;     // of the scroll, or of each component of a compound one
  int materials;  // of each of the scroll's two materials
  int costs;      // factor for the money and time sand in the table
};
ScrollNeeds scrollNeeds(int quality);     // of a player
ScrollNeeds broScrollNeeds(int quality);  // of a brotherhood

// The summed power of all scrolls that unlock a unit: it decides about the unit's stars.
struct UnitPower {
  int64_t current = 0, most = 0;

  float fraction() const { return most == 0 ? 0 : float(current) / float(most); }
};
// `tables` holds "Scrolls" and "CompoundScrolls", `owner` the sections "scrolls" and "compoundScrolls".
UnitPower unitPower(const XSONObject& tables, const XSONObject& owner, std::string_view unit);
int getUnitStarByPercent(float fraction);  // 1 to 5

}  // namespace game
