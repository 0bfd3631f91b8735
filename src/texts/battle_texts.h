#pragma once

#include <string>

#include "game/hubs.h"

namespace game {

// How the player's battles read.
class BattleTexts : public GameModule {
 public:
  bool isMatchBattling() const;
  float getMatchBattlingProcess() const;  // 0 begun .. 1 over
  std::string getMatchBattlingCountdownText() const;
};

}  // namespace game
