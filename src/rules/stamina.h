#pragma once

#include <cstdint>

#include "data/entries.h"
#include "game/hubs.h"

namespace game {

// What attacks on other players cost, and how it comes back. Who fights much in a day earns up to nine
// chests.
class Stamina : public GameModule {
 public:
  int64_t getStaminaMax() const;
  void incStamina(int64_t add);
  void gemRequestBuyStamina();  // all that is missing

  int64_t getPvPStaminaCost() const;  // of one attack
  Entries attackEntries();            // the same, as the ledger books it
  bool decAttackStamina();            // false with too little: there is no attack

  bool isPvPRewardReady() { return readyStage() > 0; }
  int64_t missingForReward() const;  // what is still to be spent today; 0 after the last one
  void claimPvPRewards();            // the first chest that is ready

 private:
  XSONObject data() const;
  bool isRunning(std::string_view package) const;
  int readyStage();
};

}  // namespace game
