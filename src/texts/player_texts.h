#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "game/hubs.h"
#include "rules/honor.h"

namespace game {

// Texts about the player: name, level, nation, honour, shield, stamina and VIP level.
class PlayerTexts : public GameModule {
 public:
  std::string getPlayerName() const;
  std::string getCurrentLv() const;
  static std::string getPlayerLvByPrestige(int64_t prestige);  // of any player
  float getCurrentLvPercent() const;                           // progress towards the next level, 0..1

  std::string getPlayerNation() const;  // its code, which is also the name of its flag

  std::string getGloryMedals() const;
  std::string getCurrentHonorStageIcon() const;
  std::string getCurrentHonorGroupTitle() const;
  std::string getHonorStageIcon(int index) const { return "Honor" + std::to_string(index); }
  std::string getHonorGroupTitle(int index) const { return text("HonorGroup" + std::to_string(index)); }
  static std::string getHonorSection(const Honor::HonorStage& stage);  // 1000 - 1499; 5000+ for the last

  std::string getShieldCountdown() const;
  std::string getShieldAvaiableCountdown() const;  // until the next may be bought; empty when it may now
  std::string getStaminaInfo() const;
  float getStaminaPercent() const;

  std::string getSupport() const;  // the support's address; players of a high VIP level have their own

  std::string getVIPTitle() const;
  std::string getVIPDescAfterCurrentLv(int targetLv) const;  // says how many VIP points are missing
  // The perks of a VIP level: in the shop, in campaigns, for shields, in the casino and for victories in a
  // row; empty for a perk that the level lacks.
  std::array<std::string, 5> getVIPPerkDescsByLv(int targetLv) const;
};

}  // namespace game
