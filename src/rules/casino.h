#pragma once

#include <cstdint>

#include "game/hubs.h"
#include "rules/reward.h"

namespace game {

// The casino: bets for money or gems, and free ones for VIPs. A player who has won less than they staked wins
// more, and the other way round, so that in the long run bets return what they cost.
class Casino : public GameModule {
 public:
  enum class Bet : uint8_t { goldOnce, goldTenTimes, gemOnce, gemTenTimes, vip };

  int64_t getPrice(Bet bet) const;  // ten bets cost as much as nine
  bool isPossible(Bet bet) const;   // the player can pay it, or has a free one left
  bool isGold(Bet bet) const;       // paid in money, not in gems

  // Pays, draws, and gives the player the prizes. False, without any change, when the bet is not possible.
  bool play(Bet bet);

 private:
  struct Terms;
  static const Terms& termsOf(Bet bet);
  int64_t priceOfOne(const Terms& terms) const;
  Reward resource(int64_t amount, bool isGold);
};

}  // namespace game
