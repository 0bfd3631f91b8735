#include "ui/ready_chest.h"

#include "data/times.h"
#include "engine/animation.h"
#include "engine/image.h"
#include "engine/text.h"

namespace game {

COMPONENT(ReadyChest);

void ReadyChest::set(std::optional<int64_t> left) {
  const bool isReady = left && *left <= 0;
  hop(isReady);
  chest->setAvailable(isReady);
  countdown->show(left && !isReady);
  countdown->setText(left ? getCountdownText(*left) : "");
}

void ReadyChest::hop(bool yes) { chest->get<engine::Animation>()->play(yes ? "ready" : "closed"); }

}  // namespace game
