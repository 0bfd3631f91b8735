#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "game/hubs.h"

namespace game {

// Texts about strategies, magic and civilizations. Names of strategies and magic are also sprite names.
class ResearchTexts : public GameModule {
 public:
  std::string getStrategyShowName(std::string_view strategy) const;
  std::string getStrategyDesc(std::string_view strategy) const;      // with its effect
  std::string getStrategyStrength(std::string_view strategy) const;  // 1,200+120
  std::string getStrategyStrengthEffect(std::string_view strategy) const;
  float getStrategyStrengthProcess(std::string_view strategy) const;  // share of the maximum strength, 0..1
  std::string getStrategyUpgradeCountdownWithName() const;            // of the strategy being upgraded

  std::string getIntelligenceDescByLv(int64_t lv) const;  // the strategies that this level unlocks

  // A magic is known by its scroll, such as scroll4. If the game has no text for it, the server's is used.
  std::string getMagicIcon(std::string_view scroll) const;
  std::string getMagicShowName(std::string_view scroll) const;
  std::string getMagicDesc(std::string_view scroll) const;
  std::string getMagicCountdown(std::string_view scroll) const;

  std::string getCivilizationKeyNameByID(int64_t civilization) const;  // also its sprite name
  std::string getCivilizationNameByID(int64_t civilization) const;
  std::string getCivilizationDescByID(int64_t civilization) const;
  std::string getCivilizationBonus(int64_t civilization) const;  // its bonus for units; empty for none
  std::string getCivilizationCountdownWithName() const;          // of the first one that is evolving

 private:
  int64_t getBonus(std::string_view strategy) const;  // strength that the brotherhood adds
};

}  // namespace game
