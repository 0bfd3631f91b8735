#include "texts/player_texts.h"

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/times.h"
#include "rules/arena.h"
#include "rules/resources.h"
#include "rules/shields.h"
#include "rules/stamina.h"

namespace game {

std::string PlayerTexts::getPlayerName() const { return i->d->db["playerInfo"]["username"].str(); }

std::string PlayerTexts::getCurrentLv() const { return std::to_string(i->resources->getCurrentLvNumber()); }

float PlayerTexts::getCurrentLvPercent() const {
  const float level = Resources::levelOf(i->d->db["playerInfo"]["prestige"].n());
  return level - std::floor(level);
}

std::string PlayerTexts::getPlayerNation() const { return i->d->db["playerInfo"]["nation"].str(); }

std::string PlayerTexts::getGloryMedals() const { return std::to_string(i->arena->getPlayerHonor()); }

std::string PlayerTexts::getCurrentHonorStageIcon() const {
  return "Honor" + std::to_string(i->arena->getCurrentHonorStageNr());
}

std::string PlayerTexts::getCurrentHonorGroupTitle() const {
  return i->lng->getLocalizedText("HonorGroup" + std::to_string(i->arena->getCurrentHonorGroupNr()));
}

std::string PlayerTexts::getShieldCountdown() const {
  const auto left = i->shields->getShieldCountdown();
  return left == 0 ? i->lng->getLocalizedText("NotActive") : getCountdownText(left);
}

std::string PlayerTexts::getStaminaInfo() const {
  const auto current = i->d->db["playerInfo"]["pvpData"]["currentStamina"].n();
  const auto minutes = i->d->db["gameSettings"]["pvpControl"]["staminaRecMin"].n();
  return std::to_string(current) + "/" + std::to_string(i->stamina->getStaminaMax()) + "  (+1/" +
         std::to_string(minutes) + i->lng->getLocalizedText("Min") + ")";
}

}  // namespace game
