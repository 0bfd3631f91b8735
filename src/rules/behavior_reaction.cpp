#include "rules/behavior_reaction.h"

#include <algorithm>

#include "data/debug_log.h"
#include "engine/random.h"

namespace game {

struct BehaviorReaction::Mode {
  std::string_view name;
  double from, to;  // the payout is twice the stake times a number in this range
  bool balances;
};

namespace {

constexpr std::string_view even = "even", plunge = "plunge", generous = "generous";
constexpr int roundLength = 12;

}  // namespace

BehaviorReaction::BehaviorReaction() {
  for (int k = 0; k < 100; ++k) play("soft", 5);
}

void BehaviorReaction::setReactionMode(std::string_view name) {
  constexpr std::string_view names[] = {even, "soft", "normal", "hard", plunge, generous};
  const auto* found = std::ranges::find(names, name);
  if (found == std::end(names)) return;
  mode_ = *found;
  xDebug::log("Mode set to ", name);
}

void BehaviorReaction::determineMode() {
  constexpr int turn = 6;
  auto& chance = engine::chance();
  if (roundIndex_ == 0) return setReactionMode(even);
  if (roundIndex_ > turn) return;
  const double luck = roundIndex_ == turn ? chance.fraction() : 1;
  if (luck <= 0.5) {
    setReactionMode(plunge);
    lossesLeft_ = int(chance.whole(2, 3));
  } else if (luck <= 0.75) {
    setReactionMode(generous);
    giftsLeft_ = int(chance.whole(2, 3));
  } else {
    setReactionMode("normal");
  }
}

void BehaviorReaction::doBet(int stake) {
  if (!mode_.empty()) play(mode_, stake);
}

void BehaviorReaction::play(std::string_view name, int stake) {
  static constexpr Mode steady[] = {{even, 0.01, 0.99, false},
                                    {"soft", 0.3, 0.7, true},
                                    {"normal", 0.25, 0.75, true},
                                    {"hard", 0.01, 0.99, true}};
  if (const auto* mode = std::ranges::find(steady, name, &Mode::name); mode != std::end(steady)) {
    if (mode->balances && roundIndex_ == 0) return play(even, stake);
    if (mode->balances) revision_ = (sumInput_ - sumOutput_) / sumInput_;
    draw(stake, mode->from, mode->to);
    if (roundIndex_ == roundLength) endRound(mode->balances);
    return;
  }
  if (name == plunge) {
    revision_ = 0;
    if (lossesLeft_ > 0) {
      --lossesLeft_;
      return draw(stake, 0.01, 0.3);
    }
    draw(stake, 1.5, 2.5);
    return setReactionMode(even);
  }
  if (giftsLeft_ > 0) {
    revision_ = 0;
    --giftsLeft_;
    return draw(stake, 0.4, 0.7);
  }
  setReactionMode(even);
  doBet(stake);
}

void BehaviorReaction::draw(int stake, double from, double to) {
  const float half = float(engine::chance().between(from, to)) + revision_;
  output_ = float(stake) * 2 * half;
  sumInput_ += float(stake);
  sumOutput_ += output_;
  ++roundIndex_;
  xDebug::log("Round", totalRounds_, " Index", roundIndex_, " Input:", stake, " Output:", output_,
              " localRevision:", revision_);
}

void BehaviorReaction::endRound(bool balances) {
  xDebug::log("Round", totalRounds_, " finished! TotalInput:", sumInput_, " TotalOutput:", sumOutput_,
              " Player NetEarn=", sumOutput_ - sumInput_);
  roundIndex_ = 0;
  ++totalRounds_;
  if (balances) sumInput_ = sumOutput_ = 0;
}

}  // namespace game
