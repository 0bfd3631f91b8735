#pragma once

#include <string_view>

namespace game {

// A simulation of casino bets for those who tune the casino: how it feels when payouts follow each other in
// one rhythm or another. It only writes to the log, and doesn't touch the player's money. Twelve bets are a
// round; a mode that balances pays more while the player is behind in the round.
class BehaviorReaction {
 public:
  BehaviorReaction();  // begins with a hundred bets in mode "soft"

  // "even", "soft", "normal", "hard"; "plunge": some losses and a large win; "generous": some small gifts.
  // Other names change nothing.
  void setReactionMode(std::string_view name);
  void determineMode();  // by the position in the round, partly at random
  void doBet(int stake);

  std::string_view mode() const { return mode_; }
  int roundIndex() const { return roundIndex_; }
  int totalRounds() const { return totalRounds_; }
  float output() const { return output_; }  // payout of the last bet

 private:
  struct Mode;
  void play(std::string_view mode, int stake);
  void draw(int stake, double from, double to);
  void endRound(bool balances);

  std::string_view mode_;
  float revision_ = 0, output_ = 0, sumInput_ = 0, sumOutput_ = 0;
  int roundIndex_ = 0, totalRounds_ = 0, lossesLeft_ = 0, giftsLeft_ = 0;
};

}  // namespace game
