#pragma once

#include <cstdint>
#include <string_view>

#include "data/entries.h"
#include "game/hubs.h"

namespace game {

// The arena, a ranking in which players fight for places: what searches and attacks cost, and the chest that
// a place brings.
class Arena : public GameModule {
 public:
  // The chest for the player's place in the arena. It is ready some hours after the last one, but not before
  // the server has sent the place.
  int64_t getArenaRewardsCountdown() const;  // milliseconds
  bool isArenaRewardsReady() const;
  void getArenaRewards();  // opens the chest and pays it out, if it is ready
  int64_t getArenaRankCoinNumber(int64_t rank) const;
  int64_t getArenaRankGemNumber(int64_t rank) const;

  // The first attacks of a period are paid in time sand, all further ones in gems, each dearer than the last.
  struct Cost {
    std::string_view resource;  // "timeSand" or "gem"
    int64_t amount = 0;
    bool isEnough = false;  // the player has more than `amount`
  };
  Cost getArenaAttackCost() const;
  int64_t getAttacksLeft() const;     // attacks that still cost time sand
  int64_t getResetCountdown() const;  // milliseconds until the next period
  Entries attackEntries() const;      // price and counter of an attack, for the ledger
  void checkArenaReset();

  // Opponents from places above the player. Searching for others with `reMatch` costs time sand.
  int64_t getArenaSearchCost() const;
  bool isArenaSearchTSEnough() const;
  void getFirstMatch();  // only when there are none yet, or the player is in first place
  void getFreeMatch();   // free: after a refused attack, as that opponent may have lost their place
  void reMatch();
  bool isMatchAwaited() const;

 private:
  XSONObject period() const;  // the player's arena data of the current period
  XSONObject control(std::string_view part) const;
};

}  // namespace game
