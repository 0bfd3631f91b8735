#include <algorithm>
#include <cmath>

#include "data/database.h"
#include "engine/animation.h"
#include "engine/clock.h"
#include "engine/text.h"
#include "game/hubs.h"
#include "rules/chests.h"
#include "ui/particle_spark.h"

namespace game {
namespace {

// An open special chest: for some seconds each tap claims one of its prizes; the rest is lost. It covers the
// whole screen, and can't be left early.
class CtlSpecialChestClaim : public GameComponent {
 public:
  SCENE(Object, specialChestClaimUI);
  SCENE(Text, timeIndicator);
  SCENE(engine::Animation, chest);
  SCENE(ZevParticleSpark, spark);
  ACTIONS(click);

  void eachFrame() override;
  void click();

 private:
  void advance();

  double time_ = 0;  // seconds since it opened
};
COMPONENT(CtlSpecialChestClaim);

void CtlSpecialChestClaim::eachFrame() {
  if (specialChestClaimUI->isOn()) return advance();
  if (i->chests->specialChestRewards().empty()) return;
  time_ = 0;
  specialChestClaimUI->show();
  advance();
}

void CtlSpecialChestClaim::advance() {
  // Limits the time step, so that a stalled frame does not cost the player time.
  constexpr double longestFrame = 0.1, pause = 2.99;  // `pause`: seconds before and after the taps
  time_ += std::min(longestFrame, engine::gameClock().frameTime());
  const auto seconds = i->chests->getSpecialChestSeconds();
  const double ahead = pause - time_, left = ahead + double(seconds) - 0.01;
  spark->allowClick = ahead <= 0 && left > 0;
  if (left > 0) {
    const auto count = int64_t(std::ceil(ahead > 0 ? ahead : left));
    timeIndicator->setText(spark->allowClick && count == seconds ? "GO !!!" : std::to_string(count));
    return;
  }
  timeIndicator->setText("0");
  if (left > -pause) return;
  i->chests->resetSpecialChestRewards();
  specialChestClaimUI->hide();
}

void CtlSpecialChestClaim::click() {
  if (!spark->allowClick || i->chests->specialChestRewards().empty()) return;
  chest->restart("tapped");
  i->chests->claimSpecialChestRewards();
}

}  // namespace
}  // namespace game
