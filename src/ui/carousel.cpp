#include "ui/carousel.h"

#include <algorithm>
#include <cmath>

#include "engine/clock.h"
#include "engine/scroll.h"

namespace game {

COMPONENT(Carousel);

int Carousel::items() const {
  const auto& pieces = object().below().front()->below();
  return int(std::ranges::count_if(pieces, [](const auto& piece) { return piece->isOn(); }));
}

// The direction turns at both ends, also when the list has become shorter meanwhile.
void Carousel::chooseNext(int items) {
  item_ = std::min(item_, items - 1);
  if (item_ == items - 1) direction_ = -1;
  if (item_ == 0) direction_ = 1;
  item_ += direction_;
  isMoving_ = true;
}

void Carousel::eachFrame() {
  const auto view = get<engine::Scroll>();
  const int count = items();
  if (count < 2) {
    item_ = 0;
    return view->setScrollY(1);
  }
  const double passed = engine::gameClock().frameTime();
  if (!isMoving_) {
    if ((waited_ += passed) < cycleTime) return;
    chooseNext(count);
  }
  constexpr double slowDown = 8, least = 0.002;  // per second, of the remaining way; least step per frame
  const double target = 1 - double(std::min(item_, count - 1)) / (count - 1), left = target - view->scrollY();
  const double step = std::max(least, std::min(double(speedPS), slowDown * std::abs(left)) * passed);
  isMoving_ = std::abs(left) > step;
  view->setScrollY(isMoving_ ? view->scrollY() + std::copysign(step, left) : target);
  if (!isMoving_) waited_ = 0;
}

}  // namespace game
