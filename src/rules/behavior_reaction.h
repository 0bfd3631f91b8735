#pragma once

#include <string_view>

namespace game {

// A model of bets for those who tune the casino: how payouts feel that follow each other in one rhythm or
// another. It tells the log, and touches nobody's purse. Twelve bets are a round; a mode that balances pays
// more to who is behind in the round.
class BehaviorReaction {
 public:
  BehaviorReaction();  // begins with a hundred bets of the soft kind

  // "even", "soft", "normal", "hard"; "plunge": some losses and a large win; "generous": some small gifts.
  // Other names change nothing.
  void setReactionMode(std::string_view name);
  void determineMode();  // by how far the round has come
  void doBet(int stake);

  std::string_view mode() const { return mode_; }
  int roundIndex() const { return roundIndex_; }
  int totalRounds() const { return totalRounds_; }
  float output() const { return output_; }  // of the last bet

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
