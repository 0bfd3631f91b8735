#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "game/hubs.h"

namespace game {

// The city's production: money, material, time sand, knowledge, stamina, and the money that banks print on
// demand. It never pauses: what the player missed while away is paid when they return.
class Production : public GameModule {
 public:
  Production();

  // Pays what was produced since the last heartbeat of the previous run, or while the machine slept.
  void collectOfflineProduction();

  // Call while the player is present: the next absence counts from now.
  void update();

  void frame();

  // The current bonus on the production of a resource, as a fraction.
  float getBonus(std::string_view resName) const;
  // The production of a resource by all its buildings in an hour, with the current bonuses.
  int64_t getProduction(std::string_view resName) const;

  // Starts printing money in a bank. False while it is printing already, and before it is built.
  static constexpr int64_t printSeconds = 4 * 3600;
  bool print(std::string_view buildingID);

  // `summon` raises undead in a cemetery; `printMoney` prints a tenth of the brotherhood's money. False while
  // that is in progress, and when the brotherhood has less money than its reserve.
  bool summon(std::string_view buildingID);
  bool printMoney();
  bool harvestPrintedMoney();  // pays the brotherhood what is ready; false when nothing is

 private:
  struct Income;
  static const Income incomes[4];
  static const Income* incomeOf(std::string_view resName);  // `std::end(incomes)` for an unknown one

  void checkAutoProduce(const Income& income, int64_t times);
  void checkHarvest();

  bool offlineFinished_ = false;
  std::array<double, 4> timers_{};  // seconds since each income was last paid
  double harvestTimer_ = 0, staminaTimer_ = 0;
};

}  // namespace game
