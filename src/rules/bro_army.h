#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "data/unit_types.h"
#include "data/xson_object.h"
#include "game/hubs.h"
#include "rules/training.h"

namespace game {

// The army that a brotherhood owns: its units, the barrack that gives them room, and what it lends to its
// members. It is paid from the brotherhood's stores, and no bonus counts.
class BroArmy : public GameModule {
 public:
  BroArmy();

  // The names are those of the player's own units: "own", "unitPhase", "price", "trainTime" and the
  // attributes. 0 when the player has no brotherhood.
  int64_t getBroUnitAttribute(UnitType type, std::string_view attrName) const;
  int64_t getBroCurrentUnitPopulationByType(UnitType type) const;
  bool isBroUnitTypeUnlocked(UnitType type) const { return getBroUnitAttribute(type, "unitPhase") > 0; }
  bool isBroUnitUnlocked(std::string_view unitName) const;  // its type has reached this unit's phase

  int64_t getBroMaxPopulation() const;    // at the barrack's level
  int64_t getBroMaxLvPopulation() const;  // at the barrack's highest level
  int64_t getBroCurrentPopulation() const;
  int64_t getBroPopulationLeft() const { return getBroMaxPopulation() - getBroCurrentPopulation(); }

  void updateBroUnitPrice();  // from the strength of the units

  // Training is for the president only.
  Training::Cost getBroTrainCost(const Training::Amounts& amounts) const;
  bool broTrain(const Training::Amounts& amounts);

  // The barrack's next level.
  struct Upgrade {
    int64_t lv, material, timeSand, brotherhoodLv;
    bool materialCheck, timeSandCheck, lvCheck;
    bool isPossible() const { return materialCheck && timeSandCheck && lvCheck; }
  };
  int64_t getBroBarrackLv() const;
  std::optional<Upgrade> getUpgrade() const;  // none at the highest level
  bool upgradeBroBarrack();                   // president only

  // Each member may borrow units of one kind, unless they still have borrowed ones. The size of their own
  // camp sets the limit.
  bool hasBorrowedUnits() const;
  int64_t getMaxBorrowAmount(UnitType type) const;
  bool borrow(UnitType type, int64_t amount);

 private:
  XSONObject section() const;
  int64_t countPopulation() const;
  void trained(BSONObject answer);
  void upgraded();
  void borrowed();
};

}  // namespace game
