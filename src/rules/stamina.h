#pragma once

#include <cstdint>

#include "data/entries.h"
#include "game/hubs.h"

namespace game {

// Stamina: attacks on other players cost it, and it comes back over time. Spending much of it in a day earns
// the player up to nine chests.
class Stamina : public GameModule {
 public:
  int64_t getStaminaMax() const;
  void incStamina(int64_t add);
  void gemRequestBuyStamina();  // offers all that is missing

  int64_t getPvPStaminaCost() const;  // of one attack
  Entries attackEntries();            // the same, for the ledger
  bool decAttackStamina();            // pays an attack; false with too little

  bool isPvPRewardReady() { return readyStage() > 0; }
  int64_t missingForReward() const;  // stamina until the next chest; 0 when one is ready or none is left
  void claimPvPRewards();            // the first chest that is ready

 private:
  XSONObject data() const;
  bool isRunning(std::string_view package) const;
  int readyStage();
};

}  // namespace game
