#pragma once

#include <cstdint>

#include "data/unit_types.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Training turns money and time sand into units, at once.
class Training : public GameModule {
 public:
  using Amounts = PerUnitType<int64_t>;
  enum class Army { city, worldMap, expedition };

  struct Cost {
    int64_t money = 0, timeSand = 0, population = 0;
    int64_t fullTimeSand = 0;    // before a reduction
    int64_t freePopulation = 0;  // below 0 when the camp is overfull
    bool moneyCheck = false, timeSandCheck = false, populationCheck = false;
    bool isPossible() const { return moneyCheck && timeSandCheck && populationCheck; }
  };
  Cost getTrainCost(const Amounts& amounts, Army army = Army::city) const;

  // Pay and add the units; false when the player can't.
  bool train(const Amounts& amounts);
  bool rtsTrain(const Amounts& amounts);         // for the world map
  bool expeditionTrain(const Amounts& amounts);  // they need no room in a camp

  // Free room in the camp. The expedition has no camp: there this is only the range of the slider.
  int64_t getFreePopulation(Army army) const;
  int64_t getOwned(UnitType type, Army army) const;

 private:
  bool recruit(const Amounts& amounts, Army army, std::string_view event);
  XSONObject unitsOf(Army army) const;
};

}  // namespace game
