#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "game/hubs.h"
#include "rules/honor.h"

namespace game {

// How the player reads: his name, level, nation and honour, his shield, stamina and VIP level.
class PlayerTexts : public GameModule {
 public:
  std::string getPlayerName() const;
  std::string getCurrentLv() const;
  static std::string getPlayerLvByPrestige(int64_t prestige);  // of any player
  float getCurrentLvPercent() const;                           // of the way to the next level

  std::string getPlayerNation() const;  // its code, which is also the name of its flag

  std::string getGloryMedals() const;
  std::string getCurrentHonorStageIcon() const;
  std::string getCurrentHonorGroupTitle() const;
  std::string getHonorStageIcon(int index) const { return "Honor" + std::to_string(index); }
  std::string getHonorGroupTitle(int index) const { return text("HonorGroup" + std::to_string(index)); }
  static std::string getHonorSection(const Honor::HonorStage& stage);  // 1000 - 1499; 5000+ for the last

  std::string getShieldCountdown() const;
  std::string getShieldAvaiableCountdown() const;  // until the next may be bought; empty when it may
  std::string getStaminaInfo() const;
  float getStaminaPercent() const;

  std::string getSupport() const;  // where the makers of the game help; important players have their own

  std::string getVIPTitle() const;
  std::string getVIPDescAfterCurrentLv(int targetLv) const;  // and how many points it still takes
  // What a level brings in the shop, in campaigns, of shields, in the casino and for victories in a row;
  // empty for what it does not bring.
  std::array<std::string, 5> getVIPPerkDescsByLv(int targetLv) const;
};

}  // namespace game
