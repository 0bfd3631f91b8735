#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "game/hubs.h"

namespace game {

// What the city yields by itself: money, material, time sand, civilization resources, stamina, and the money
// that banks print on demand. It goes on whatever is on show, and is made up for after an absence.
class Production : public GameModule {
 public:
  Production();

  // What was produced since the last heartbeat of the run before, or while the machine slept.
  void collectOfflineProduction();

  // The player is here: the next absence counts from now.
  void update();

  void frame();

  // How much more of a resource its buildings yield now than their tables say.
  float getBonus(std::string_view resName) const;
  // What all buildings for a resource yield in an hour, with the bonuses of now.
  int64_t getProduction(std::string_view resName) const;

  // A bank begins to print money. False while it does already, and before it is built.
  static constexpr int64_t printSeconds = 4 * 3600;
  bool print(std::string_view buildingID);

  // A cemetery calls up undead, the foreign ministry prints a tenth of the brotherhood's money. False while
  // either does already, and for a brotherhood without reserves.
  bool summon(std::string_view buildingID);
  bool printMoney();
  bool harvestPrintedMoney();  // pays the brotherhood what is ready; false when nothing is

 private:
  struct Income;
  static const Income incomes[4];
  static const Income* incomeOf(std::string_view resName);  // the end for none

  void checkAutoProduce(const Income& income, int64_t times);
  void checkHarvest();

  bool offlineFinished_ = false;
  std::array<double, 4> timers_{};  // seconds since each income was last paid
  double harvestTimer_ = 0, staminaTimer_ = 0;
};

}  // namespace game
