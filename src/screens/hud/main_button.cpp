#include "screens/hud/main_button.h"

#include "data/database.h"
#include "engine/animation.h"
#include "engine/image.h"

namespace game {

COMPONENT(MainButton);

void MainButton::eachFrame() {
  icon->get<engine::Animation>()->play(u->badges->isUp(hops_) ? "ready" : "closed");
}

bool MainButton::isUnlocked() const {
  const auto& db = i->d->db;
  return palace.empty() || db["buildings"]["palaceLv"].n() >= db["gameSettings"]["pvpControl"][palace].n();
}

}  // namespace game
