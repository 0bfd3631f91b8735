#pragma once

#include <cstdint>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// What a player may do with a city of the world war: attack it while its window is open, for time sand by its
// distance, and loot what he holds.
class CityWar : public GameModule {
 public:
  int64_t getCityAttackWindowMilli(std::string_view ucid) const;
  bool checkCityDeployTime(std::string_view ucid) const;  // the window is open

  int64_t getCityDeployRawTS(std::string_view ucid) const;
  int64_t getCityDeployTS(std::string_view ucid) const;  // with what the player's packages save
  bool checkCityDeployTS(std::string_view ucid) const;
  bool checkCityDeployEligible() const;  // only brotherhoods fight for cities
  bool isCityDeployable(std::string_view ucid) const;

  bool isCityOwner(std::string_view ucid) const;
  int getCityDeployRank(std::string_view ucid) const;  // the player's place among its attackers; 0: none

  // Some capitals have a longer window and a bonus of their own.
  XSONObject specialCityList() const;  // its members are their ids
  bool isCityInSpecialList(std::string_view ucid) const { return specialCityList().HasField(ucid); }
  int64_t getSpecialCityScore() const;

  int64_t getOccupiedCityLootLeft(std::string_view ucid) const;
  int64_t getOccupiedCityLootCountdown(std::string_view ucid) const;  // milliseconds
  void occupiedCityLoot(std::string_view ucid);

 private:
  XSONObject settings() const;
  XSONObject lootOf(std::string_view ucid) const;  // no node for a city that the player's side does not hold
  int64_t costOf(std::string_view ucid, float factor) const;
};

}  // namespace game
