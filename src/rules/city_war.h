#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "battle/bonuses.h"
#include "data/unit_types.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// What a player may do with a city of the world war: attack it while its window is open, for time sand by its
// distance, and loot what he holds.
class CityWar : public GameModule {
 public:
  using Amounts = PerUnitType<int64_t>;

  CityWar();

  // What the player looks at: a screen writes it, the next one shows it.
  struct Chosen {
    std::string list, nation;  // of cities; the nation whose list it is
    std::string brotherhood;   // whose cities
    std::string city;
    Amounts army{};   // that goes there
    size_t page = 0;  // of that list
  };
  Chosen chosen;
  void openList(std::string_view list, std::string_view nation = {}) {  // at its first page
    chosen.list = list;
    chosen.nation = nation;
    chosen.page = 0;
  }

  int64_t getCityAttackWindowMilli(std::string_view ucid) const;
  bool checkCityDeployTime(std::string_view ucid) const;  // the window is open

  int64_t getCityDeployRawTS(std::string_view ucid) const;
  int64_t getCityDeployTS(std::string_view ucid) const;  // with what the player's packages save
  bool checkCityDeployTS(std::string_view ucid) const;
  bool checkCityDeployEligible() const;  // only brotherhoods fight for cities
  bool isCityDeployable(std::string_view ucid) const { return getDeployHint(ucid).empty(); }
  std::string_view getDeployHint(std::string_view ucid) const;  // the key of why not; empty when he may

  // An army for a city. None of it comes back: what it achieves is paid when the window closes. Illusions,
  // one to five, let it fight as if it were so many times larger.
  bool deploy(std::string_view ucid, const Amounts& army, int64_t illusions = 0);
  int64_t getIllusionPrice(const Amounts& army) const;  // of one, in gems

  // A held city strengthens one kind of units; of several that strengthen the same, only the best counts.
  void addBonus(BattleBonuses& bonuses, std::string_view ucid) const;
  void addBonuses(BattleBonuses& bonuses) const;  // of all that the player's side holds

  bool isCityOwner(std::string_view ucid) const;
  int getCityDeployRank(std::string_view ucid) const;  // the player's place among its attackers; 0: none

  // Some capitals have a longer window and a bonus of their own.
  XSONObject specialCityList() const;  // its members are their ids
  int64_t getMostOwners(std::string_view ucid) const;
  XSONObject getGarrison(std::string_view ucid) const;  // of one that nobody holds: units
  bool isCityInSpecialList(std::string_view ucid) const { return specialCityList().HasField(ucid); }
  int64_t getSpecialCityScore() const;

  int64_t getOccupiedCityLootLeft(std::string_view ucid) const;
  int64_t getOccupiedCityLootCountdown(std::string_view ucid) const;  // milliseconds
  void occupiedCityLoot(std::string_view ucid);

 private:
  void deployed();
  XSONObject recordOf(const Amounts& army) const;  // as battles read it
  XSONObject settings() const;
  std::string starOf(std::string_view ucid) const;  // what its settings begin with
  XSONObject lootOf(std::string_view ucid) const;   // no node for a city that the player's side does not hold
  int64_t costOf(std::string_view ucid, float factor) const;
};

}  // namespace game
