#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "game/hubs.h"

namespace game {

// How strategies, magic and civilizations read. A strategy's and a magic's name are also those of their
// pictures.
class ResearchTexts : public GameModule {
 public:
  std::string getStrategyShowName(std::string_view strategy) const;
  std::string getStrategyDesc(std::string_view strategy) const;      // with its effect
  std::string getStrategyStrength(std::string_view strategy) const;  // 1,200+120
  std::string getStrategyStrengthEffect(std::string_view strategy) const;
  float getStrategyStrengthProcess(std::string_view strategy) const;  // against the highest
  std::string getStrategyUpgradeCountdownWithName() const;            // of the one that grows

  std::string getIntelligenceDescByLv(int64_t lv) const;  // the strategies that it opens

  // By its scroll: scroll4. One that the texts do not know yet has the server's words.
  std::string getMagicIcon(std::string_view scroll) const;
  std::string getMagicShowName(std::string_view scroll) const;
  std::string getMagicDesc(std::string_view scroll) const;
  std::string getMagicCountdown(std::string_view scroll) const;

  std::string getCivilizationKeyNameByID(int64_t civilization) const;  // its picture
  std::string getCivilizationNameByID(int64_t civilization) const;
  std::string getCivilizationDescByID(int64_t civilization) const;
  std::string getCivilizationBonus(int64_t civilization) const;  // what it gives units; empty for none
  std::string getCivilizationCountdownWithName() const;          // of the first that evolves

 private:
  int64_t getBonus(std::string_view strategy) const;  // of the brotherhood
};

}  // namespace game
