#include "city/building_panels.h"

#include "data/database.h"
#include "data/times.h"
#include "rules/buildings.h"
#include "rules/civilizations.h"
#include "rules/research.h"
#include "rules/spies.h"
#include "texts/building_texts.h"
#include "texts/research_texts.h"
#include "texts/resource_texts.h"
#include "texts/unit_texts.h"

namespace game {

COMPONENT(BuildingPanels);

void BuildingPanels::updatePanelInfo(const std::string& buildingID) {
  const auto building = (*i->buildings)[buildingID];
  const bool upgrading = building["upgrading"].b();
  upgradePanel->show(upgrading);
  if (upgrading)
    upgradePanel->update(getCountdownText(building["upgradeUntil"].n() - i->d->serverTime),
                         u->buildingTexts->getBuildingUpgradeProcessByBID(buildingID));
  namePanel->update(u->buildingTexts->getBuildingTitleByBID(buildingID));

  showWork(building);
}

// Shows the work of a building (printing, spying, research), as opposed to its upgrade.
void BuildingPanels::showWork(const XSONObject& building) {
  const auto type = building["type"].str();
  const bool isBank = type == "Bank";
  workPanel->show(isBank || type == "BlackSuite" || type == "Intelligence" || type == "EvolutionLab");
  if (isBank)
    showPrinting(building);
  else if (type == "BlackSuite")
    showRun(i->spies->isMarching(), u->unitTexts->getSpyMarchCountdown(), u->unitTexts->getSpyMarchPercent());
  else if (type == "Intelligence") {
    const auto strategy = i->research->getStrategyUpgradingIndex();
    showRun(!strategy.empty(), u->researchTexts->getStrategyUpgradeCountdownWithName(),
            i->research->getStrategyUpgradeProcess(strategy));
  } else if (type == "EvolutionLab") {
    const auto civilization = i->civilizations->getUpgradingCivilizationID();
    showRun(civilization != 0, u->researchTexts->getCivilizationCountdownWithName(),
            i->civilizations->getProcess(civilization));
  }
}

void BuildingPanels::showRun(bool runs, const std::string& text, float done) {
  runs ? workPanel->update(text, done) : workPanel->rest(text);
}

void BuildingPanels::showPrinting(const XSONObject& building) {
  const bool printing = building["printing"].b();
  showRun(printing, printing ? u->resourceTexts->getBankPrintTimeLeft(building) : "0:0:0",
          u->resourceTexts->getBankPrintProcess(building));
  if (std::exchange(wasPrinting_, printing) && !printing) {  // just finished: restarts the coins' animation
    coins->hide();
    coins->show();
  }
}

}  // namespace game
