#include "ui/stars.h"

namespace game {

COMPONENT(CtlStars);

void CtlStars::setCount(int64_t count) {
  for (auto& star : object().children()) star->show(count-- > 0);
}

}  // namespace game
