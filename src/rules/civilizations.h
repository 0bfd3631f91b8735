#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The civilizations that the player's laboratory evolves, by their numbers. One opens when the laboratory is
// high enough and its forerunners have evolved; several may evolve at once, and some make units stronger for
// good.
class Civilizations : public GameModule {
 public:
  std::vector<int64_t> all() const;  // the player's, in order

  enum class State { unknown, locked, open, evolving, evolved };
  State getState(int64_t civilization) const;

  int64_t getPrice(int64_t civilization) const;  // in civilization resources
  bool checkPrice(int64_t civilization) const;
  int64_t getLaboratoryLv(int64_t civilization) const;               // from which it opens
  std::optional<int64_t> getForerunner(int64_t civilization) const;  // that must evolve first

  bool evolve(int64_t civilization);     // pays; false when it can't
  bool finishNow(int64_t civilization);  // false when it does not evolve
  void gemRequestFinishCivilizationUpgrading(int64_t civilization);

  int64_t getUpgradingCivilizationID() const;        // the first that evolves; 0 for none
  int64_t getCountdown(int64_t civilization) const;  // milliseconds
  float getProcess(int64_t civilization) const;      // 0 begun .. 1 done

  void eachSecond();  // completes what is due, and opens what has become possible

 private:
  XSONObject own(int64_t civilization) const;
  XSONObject row(int64_t civilization) const;
  void getEvolutionBonus(int64_t civilization);
};

}  // namespace game
