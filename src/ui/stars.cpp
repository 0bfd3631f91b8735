#include "ui/stars.h"

#include "engine/image.h"

namespace game {

COMPONENT(CtlStars);

void CtlStars::setCount(int64_t count) {
  for (auto& star : object().children()) {
    const bool isLit = count-- > 0;
    star->show(isLit || showsAll);
    star->get<Image>()->setAvailable(isLit);
  }
}

}  // namespace game
