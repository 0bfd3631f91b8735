#pragma once

#include "battle/bonuses.h"
#include "engine/random.h"

namespace game {

// The players and settings of a battle. The records have the shape of a player's tree and are only read.
struct BattleTerms {
  XSONObject attacker, defender;
  XSONObject gameSettings;
  std::string mode;  // "normal", "target", "arena", "campaign", "broWar", "expedition"
  int64_t now = 0;   // server time, by which unit items run out
  BattleBonuses bonuses{};
  bool borrowedFight = false;  // armies lent by brotherhoods fight beside their borrowers
  bool isLogged = false;       // the log tells what happens
};

// One battle. The two armies strike in turns; the same terms and the same chance give the same battle.
class Battle {
 public:
  Battle(BattleTerms terms, engine::Random& chance);

  void runBattleRounds();
  int stars() const;  // 0 to 3, from what the defender has lost

  const BattleTerms& terms() const { return terms_; }
  const Army& attacker() const { return attacker_; }
  const Army& defender() const { return defender_; }
  int round() const { return round_; }  // the last one played

 private:
  bool playRound(bool attackersTurn, std::string_view title, int number);
  void resolveAttack(Army& striker, Army& target);

  BattleTerms terms_;
  engine::Random& chance_;
  Army attacker_, defender_;
  float valid_ = 0;
  int round_ = 0;
  bool oppDoomed_ = false;  // the last strike found no legion left
};

}  // namespace game
