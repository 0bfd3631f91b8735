#include "ui/flip_effect.h"

#include <algorithm>
#include <cmath>

#include "engine/clock.h"

namespace game {

COMPONENT(AnimFlipEffect);

void AnimFlipEffect::lay(bool isFront) {
  toFront_ = isFront;
  done_ = 1;
  front->show(isFront);
  back->show(!isFront);
  object().setOverlay({});
}

void AnimFlipEffect::flip(bool toFront) {
  if (toFront == toFront_) return;
  toFront_ = toFront;
  done_ = 0;
}

void AnimFlipEffect::eachFrame() {
  if (done_ >= 1) return;
  done_ = std::min(1.0f, done_ + float(engine::gameClock().frameTime()) / seconds);
  const bool isFront = (done_ >= 0.5f) == toFront_;
  front->show(isFront);
  back->show(!isFront);
  object().setOverlay({{}, {}, {std::abs(1 - 2 * done_), 1, 1}});
}

}  // namespace game
