#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/unit_types.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The player's part in the world war: attacks on cities while their windows are open, for time sand by the
// distance, and the loot of cities that the player's side holds.
class CityWar : public GameModule {
 public:
  using Amounts = PerUnitType<int64_t>;

  CityWar();

  // The player's selection: one screen sets it, the next one shows it.
  struct Chosen {
    std::string list, nation;  // name of a list of cities, and the nation it is for
    std::string brotherhood;   // whose cities are listed
    std::string city;
    Amounts army{};   // to be sent to `city`
    size_t page = 0;  // of the list
  };
  Chosen chosen;
  void openList(std::string_view list, std::string_view nation = {}) {  // at its first page
    chosen.list = list;
    chosen.nation = nation;
    chosen.page = 0;
  }

  int64_t getCityAttackWindowMilli(std::string_view ucid) const;
  bool checkCityDeployTime(std::string_view ucid) const;  // its attack window is open

  int64_t getCityDeployRawTS(std::string_view ucid) const;
  int64_t getCityDeployTS(std::string_view ucid) const;  // reduced by the player's packages
  bool checkCityDeployTS(std::string_view ucid) const;
  bool checkCityDeployEligible() const;  // only brotherhoods fight for cities
  bool isCityDeployable(std::string_view ucid) const { return getDeployHint(ucid).empty(); }
  // Text key of the reason why the player can't attack the city now; empty when they can.
  std::string_view getDeployHint(std::string_view ucid) const;

  // Sends an army to a city. None of it comes back; the reward is paid when the attack window closes. Each
  // illusion, up to five, adds the army's strength once more in the battle.
  bool deploy(std::string_view ucid, const Amounts& army, int64_t illusions = 0);
  int64_t getIllusionPrice(const Amounts& army) const;  // of one illusion, in gems

  bool isCityOwner(std::string_view ucid) const;
  int getCityDeployRank(std::string_view ucid) const;  // the player's place among its attackers; 0: none

  // Some capitals have a longer window and a bonus of their own.
  XSONObject specialCityList() const;  // its members are named by city ids
  int64_t getMostOwners(std::string_view ucid) const;
  XSONObject getGarrison(std::string_view ucid) const;  // units that defend a city without an owner
  bool isCityInSpecialList(std::string_view ucid) const { return specialCityList().HasField(ucid); }
  int64_t getSpecialCityScore() const;

  int64_t getOccupiedCityLootLeft(std::string_view ucid) const;
  int64_t getOccupiedCityLootCountdown(std::string_view ucid) const;  // milliseconds
  void occupiedCityLoot(std::string_view ucid);

 private:
  void deployed();
  XSONObject recordOf(const Amounts& army) const;  // the army in the form that battles read
  XSONObject settings() const;
  std::string starKeyOf(std::string_view ucid) const;  // prefix of the city's settings, by its stars
  XSONObject lootOf(std::string_view ucid) const;  // no node for a city that the player's side does not hold
  int64_t costOf(std::string_view ucid, float factor) const;
};

}  // namespace game
