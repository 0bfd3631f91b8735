#pragma once

#include <string>

#include "game/hubs.h"

namespace game {

// How the player reads: his name, level, nation and honour, his shield and stamina.
class PlayerTexts : public Rules {
 public:
  std::string getPlayerName() const;
  std::string getCurrentLv() const;
  float getCurrentLvPercent() const;  // of the way to the next level

  std::string getPlayerNation() const;  // its code, which is also the name of its flag

  std::string getGloryMedals() const;
  std::string getCurrentHonorStageIcon() const;
  std::string getCurrentHonorGroupTitle() const;

  std::string getShieldCountdown() const;
  std::string getStaminaInfo() const;
};

}  // namespace game
