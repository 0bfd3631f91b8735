#include "ui/color_sin.h"

#include <cmath>

#include "engine/clock.h"
#include "engine/image.h"

namespace game {

COMPONENT(AnimColorSin);

void AnimColorSin::shown() {
  if (swings_) get<engine::Image>()->setTint(start_);
  start_ = get<engine::Image>()->tint();
  const float channels[] = {start_.r, start_.g, start_.b, start_.a};
  for (size_t k = 0; k < phases_.size(); ++k) phases_[k] = std::asin((double(channels[k]) - 0.5) * 2);
}

void AnimColorSin::eachFrame() {
  if (!allowAnim) {
    if (swings_) shown();
    swings_ = false;
    return;
  }
  swings_ = true;
  constexpr double speed = 3;  // radians a second
  auto colour = get<engine::Image>()->tint();
  const auto swing = [&](bool allowed, size_t k, float& channel, double middle) {
    if (!allowed) return;
    phases_[k] += speed * engine::gameClock().frameTime();
    channel = float(std::sin(phases_[k]) * 0.5 + middle);
  };
  swing(allowAnimR, 0, colour.r, 0.6);
  swing(allowAnimG, 1, colour.g, 0.6);
  swing(allowAnimB, 2, colour.b, 0.6);
  swing(allowAnimA, 3, colour.a, 0.5);
  get<engine::Image>()->setTint(colour);
}

}  // namespace game
