#include "ui/ready_chest.h"

#include "data/times.h"
#include "engine/animation.h"
#include "engine/image.h"
#include "engine/text.h"

namespace game {

COMPONENT(ReadyChest);

void ReadyChest::set(int64_t left) {
  hop(left <= 0);
  chest->setAvailable(left <= 0);
  countdown->setText(left > 0 ? getCountdownText(left) : "");
}

void ReadyChest::hop(bool yes) { chest->get<engine::Animation>()->play(yes ? "ready" : "closed"); }

}  // namespace game
