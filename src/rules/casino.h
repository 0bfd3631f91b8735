#pragma once

#include <cstdint>

#include "game/hubs.h"
#include "rules/reward.h"

namespace game {

// The casino: bets for money or gems, and free ones for VIPs. Who has won less than he staked wins more, and
// the other way round, so that in the long run a bet brings back what it costs.
class Casino : public GameModule {
 public:
  enum class Bet : uint8_t { goldOnce, goldTenTimes, gemOnce, gemTenTimes, vip };

  int64_t getPrice(Bet bet) const;  // ten times cost nine
  bool isPossible(Bet bet) const;   // it can be paid, or a free one is left
  bool isGold(Bet bet) const;       // it is paid in money

  // Pays, draws, and gives the player what he has won; false, and nothing happens, when it is not possible.
  bool play(Bet bet);

 private:
  struct Terms;
  static const Terms& termsOf(Bet bet);
  int64_t priceOfOne(const Terms& terms) const;
  Reward resource(int64_t amount, bool isGold);
};

}  // namespace game
