#include "texts/player_texts.h"

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "data/typed_text.h"
#include "engine/settings.h"
#include "rules/resources.h"
#include "rules/shields.h"
#include "rules/stamina.h"
#include "rules/vip.h"

namespace game {

std::string PlayerTexts::getPlayerName() const { return i->d->db["playerInfo"]["username"].str(); }

std::string PlayerTexts::getCurrentLv() const { return std::to_string(i->resources->getCurrentLvNumber()); }

std::string PlayerTexts::getPlayerLvByPrestige(int64_t prestige) {
  return std::to_string(int(Resources::levelOf(prestige)));
}

float PlayerTexts::getCurrentLvPercent() const {
  const float level = Resources::levelOf(i->d->db["playerInfo"]["prestige"].n());
  return level - std::floor(level);
}

std::string PlayerTexts::getPlayerNation() const { return i->d->db["playerInfo"]["nation"].str(); }

std::string PlayerTexts::getGloryMedals() const { return std::to_string(i->honor->getPlayerHonor()); }

std::string PlayerTexts::getCurrentHonorStageIcon() const {
  return getHonorStageIcon(i->honor->getCurrentHonorStageNr());
}

std::string PlayerTexts::getCurrentHonorGroupTitle() const {
  return getHonorGroupTitle(i->honor->getCurrentHonorGroupNr());
}

std::string PlayerTexts::getHonorSection(const Honor::HonorStage& stage) {
  return std::to_string(stage.min) + (stage.isLast ? "+" : " - " + std::to_string(stage.max));
}

std::string PlayerTexts::getShieldCountdown() const {
  const auto left = i->shields->getShieldCountdown();
  return left == 0 ? text("NotActive") : getCountdownText(left);
}

std::string PlayerTexts::getShieldAvaiableCountdown() const {
  const auto left = i->shields->getShieldAvaiableCountdown();
  return left == 0 ? "" : getCountdownText(left);
}

std::string PlayerTexts::getStaminaInfo() const {
  const auto current = i->d->db["playerInfo"]["pvpData"]["currentStamina"].n();
  const auto minutes = i->d->db["gameSettings"]["pvpControl"]["staminaRecMin"].n();
  return std::to_string(current) + "/" + std::to_string(i->stamina->getStaminaMax()) + "  " +
         text("StaminaGrows", {std::to_string(minutes)});
}

float PlayerTexts::getStaminaPercent() const {
  const auto most = i->stamina->getStaminaMax();
  const auto current = i->d->db["playerInfo"]["pvpData"]["currentStamina"].n();
  return most == 0 ? 0 : float(current) / float(most);
}

std::string PlayerTexts::getSupport() const {
  constexpr int important = 3;
  const bool isVip = i->vip->getVIPLevel() >= important;
  const auto address = engine::settings().text(isVip ? "vipSupport" : "support",
                                               isVip ? "vip@war-city.example" : "help@war-city.example");
  return text(isVip ? "VIPSupportMail" : "SupportMail", {address});
}

std::string PlayerTexts::getVIPTitle() const {
  return text("VIPLv", {std::to_string(i->vip->getVIPLevel())});
}

std::string PlayerTexts::getVIPDescAfterCurrentLv(int targetLv) const {
  const auto reached = text("VIPGet1");
  if (targetLv > Vip::highest) return reached;
  return reached + " " +
         text("VIPGet2", {getLightGreenText(getNumberText(i->vip->getVIPPointsToLevel(targetLv)))});
}

std::array<std::string, 5> PlayerTexts::getVIPPerkDescsByLv(int targetLv) const {
  struct Perk {
    std::string_view textKey;
    int64_t (Vip::*value)(int) const;
  };
  constexpr Perk perks[] = {{"VIPShopDesc", &Vip::getVIPShopBonusByLv},
                            {"VIPCampaignDesc", &Vip::getVIPExtraCampaignByLv},
                            {"VIPShieldDesc", &Vip::getVIPShieldHourByLv},
                            {"VIPBetDesc", &Vip::getVIPBetByLv},
                            {"VIPStreakDesc", &Vip::getVIPStreakMaxByLv}};
  std::array<std::string, std::size(perks)> lines;
  for (size_t k = 0; k < lines.size(); ++k)
    if (const auto value = ((*i->vip).*perks[k].value)(targetLv))
      lines[k] = text(perks[k].textKey, {getGreenText(getNumberText(value))});
  return lines;
}

}  // namespace game
