#pragma once

#include <cstdint>
#include <string_view>

#include "data/entries.h"
#include "game/hubs.h"

namespace game {

// Where players fight for places: what that takes, and the chest that a place brings.
class Arena : public GameModule {
 public:
  // The chest of the arena for the player's place there, some hours after the last one; not before the place
  // is known.
  int64_t getArenaRewardsCountdown() const;  // milliseconds
  bool isArenaRewardsReady() const;
  void getArenaRewards();
  int64_t getArenaRankCoinNumber(int64_t rank) const;
  int64_t getArenaRankGemNumber(int64_t rank) const;

  // The first attacks of a period are paid in time sand, all further ones in gems, each dearer than the last.
  struct Cost {
    std::string_view resource;  // "timeSand" or "gem"
    int64_t amount = 0;
    bool isEnough = false;  // the player has more than that
  };
  Cost getArenaAttackCost() const;
  int64_t getAttacksLeft() const;     // for time sand
  int64_t getResetCountdown() const;  // milliseconds until the next period
  Entries attackEntries() const;      // the same, as the ledger books it
  void checkArenaReset();

  // Opponents for the player's place; others cost time sand.
  int64_t getArenaSearchCost() const;
  bool isArenaSearchTSEnough() const;
  void getFirstMatch();  // only when there were none yet, or he stood first
  void getOthers();      // for nothing: whom the player has attacked has no place above him any more
  void reMatch();
  bool isMatchAwaited() const;

 private:
  XSONObject period() const;  // of the arena, with what the player has there
  XSONObject control(std::string_view part) const;
};

}  // namespace game
