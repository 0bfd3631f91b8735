#include "texts/research_texts.h"

#include <iomanip>
#include <sstream>

#include "data/database.h"
#include "data/evolution_bonus.h"
#include "data/numbers.h"
#include "data/strategies.h"
#include "data/times.h"
#include "rules/buff_manager.h"
#include "rules/civilizations.h"
#include "rules/research.h"

namespace game {

std::string ResearchTexts::getStrategyShowName(std::string_view strategy) const {
  return i->d->db["Strategies"].HasField(strategy) ? text(std::string(strategy) + "Name") : "";
}

std::string ResearchTexts::getStrategyDesc(std::string_view strategy) const {
  if (!i->d->db["Strategies"].HasField(strategy)) return {};
  return text(std::string(strategy) + "Desc") + " (" + getStrategyStrengthEffect(strategy) + ")";
}

int64_t ResearchTexts::getBonus(std::string_view strategy) const {
  return rounded(float(i->research->getStrategyRawStrength(strategy)) * i->bm->getStrategyBroBuff(strategy));
}

std::string ResearchTexts::getStrategyStrength(std::string_view strategy) const {
  if (!i->d->db["strategies"].HasField(strategy)) return {};
  const auto bonus = getBonus(strategy);
  return getNumberText(i->research->getStrategyRawStrength(strategy)) +
         (bonus < 1 ? "" : "+" + getNumberText(bonus));
}

std::string ResearchTexts::getStrategyStrengthEffect(std::string_view strategy) const {
  const auto strength =
      float(i->research->getStrategyRawStrength(strategy) + std::max<int64_t>(0, getBonus(strategy)));
  std::ostringstream effect;
  effect << std::fixed << std::setprecision(1) << strength / (strength + 500) * 500 << "%";
  return effect.str();
}

float ResearchTexts::getStrategyStrengthProcess(std::string_view strategy) const {
  const auto most = i->research->getStrategyMaxStrength(strategy);
  return most == 0 ? 0 : float(i->research->getStrategyRawStrength(strategy)) / float(most);
}

std::string ResearchTexts::getIntelligenceDescByLv(int64_t lv) const {
  std::string names;
  for (const auto strategy : strategyNames)
    if (i->research->getStrategyLv(strategy) == lv)
      names += (names.empty() ? "" : ", ") + getStrategyShowName(strategy);
  return names.empty() ? "" : text("OpensStrategy", {names});
}

std::string ResearchTexts::getStrategyUpgradeCountdownWithName() const {
  const auto strategy = i->research->getStrategyUpgradingIndex();
  if (strategy.empty()) return text("NoStrategyUpgrade");
  return getStrategyShowName(strategy) + " " +
         getCountdownText(i->research->getStrategyUpgradeCountdown(strategy));
}

std::string ResearchTexts::getMagicIcon(std::string_view scroll) const {
  return i->d->db["Scrolls"][scroll]["scrollName"].str();
}

std::string ResearchTexts::getMagicShowName(std::string_view scroll) const {
  const auto key = std::string(scroll) + "Name";
  return hasText(key) ? text(key) : getMagicIcon(scroll);
}

std::string ResearchTexts::getMagicDesc(std::string_view scroll) const {
  const auto key = std::string(scroll) + "Desc";
  return hasText(key) ? text(key) : i->d->db["Scrolls"][scroll]["scrollDes"].str();
}

std::string ResearchTexts::getMagicCountdown(std::string_view scroll) const {
  const auto left = i->research->getMagicCountdown(scroll);
  return left <= 0 ? text("NotActive") : text("Activated", {getCountdownText(left)});
}

std::string ResearchTexts::getCivilizationKeyNameByID(int64_t civilization) const {
  const auto row = i->d->db["Civilizations"]["civilization" + std::to_string(civilization)];
  return row.exists() ? row["civName"].str() : "none";
}

std::string ResearchTexts::getCivilizationNameByID(int64_t civilization) const {
  return i->civilizations->getState(civilization) == Civilizations::State::unknown
             ? ""
             : text("civilizationName" + std::to_string(civilization));
}

std::string ResearchTexts::getCivilizationDescByID(int64_t civilization) const {
  return i->civilizations->getState(civilization) == Civilizations::State::unknown
             ? ""
             : text("civilizationDesc" + std::to_string(civilization));
}

std::string ResearchTexts::getCivilizationBonus(int64_t civilization) const {
  const auto* bonus = evolutionBonus(civilization);
  if (!bonus) return {};
  return text("CivilizationGives",
              {text(std::string(bonus->unitsText)), text(std::string(nameOf(bonus->attribute))),
               std::to_string(bonus->added)});
}

std::string ResearchTexts::getCivilizationCountdownWithName() const {
  const auto civilization = i->civilizations->getUpgradingCivilizationID();
  if (civilization == 0) return text("NotEvolving");
  return getCivilizationNameByID(civilization) + " " +
         getCountdownText(i->civilizations->getCountdown(civilization));
}

}  // namespace game
