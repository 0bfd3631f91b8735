#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The civilizations that the player's laboratory evolves, identified by their numbers. A civilization opens
// when the laboratory's level is high enough and its forerunners have evolved. Several may evolve at once,
// and some strengthen units for good.
class Civilizations : public GameModule {
 public:
  std::vector<int64_t> all() const;  // the player's, in ascending order

  enum class State { unknown, locked, open, evolving, evolved };
  State getState(int64_t civilization) const;

  int64_t getPrice(int64_t civilization) const;  // in knowledge
  bool checkPrice(int64_t civilization) const;
  int64_t getLaboratoryLv(int64_t civilization) const;               // needed to open it
  std::optional<int64_t> getForerunner(int64_t civilization) const;  // that has to evolve first, if any

  bool evolve(int64_t civilization);     // pays and begins; false when it can't
  bool finishNow(int64_t civilization);  // false when it is not evolving
  void gemRequestFinishCivilizationUpgrading(int64_t civilization);

  int64_t getUpgradingCivilizationID() const;        // the first that is evolving; 0 for none
  int64_t getCountdown(int64_t civilization) const;  // milliseconds
  float getProcess(int64_t civilization) const;      // 0 begun .. 1 done

  void eachSecond();  // completes what is due, and opens civilizations whose needs are met

 private:
  XSONObject own(int64_t civilization) const;
  XSONObject row(int64_t civilization) const;
  void getEvolutionBonus(int64_t civilization);
};

}  // namespace game
