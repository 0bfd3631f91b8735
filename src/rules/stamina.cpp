#include "rules/stamina.h"

#include <algorithm>

#include "data/database.h"

namespace game {

int64_t Stamina::getStaminaMax() const {
  const auto settings = i->d->db["gameSettings"];
  const bool raised = i->d->serverTime <= i->d->db["playerInfo"]["advancedBuff"]["StaminaLimit"].n(0);
  return settings["pvpControl"]["maxStamina"].n() +
         (raised ? settings["itemControlV2"]["StaminaLimit"]["effect"].n() : 0);
}

void Stamina::incStamina(int64_t add) {
  auto current = i->d->db["playerInfo"]["pvpData"]["currentStamina"];
  current.SetNumber(std::min(current.n() + add, getStaminaMax()));
}

}  // namespace game
