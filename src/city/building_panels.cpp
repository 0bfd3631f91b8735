#include "city/building_panels.h"

#include "data/database.h"
#include "data/times.h"
#include "rules/buildings.h"
#include "texts/building_texts.h"
#include "texts/resource_texts.h"

namespace game {

COMPONENT(BuildingPanels);

void BuildingPanels::updatePanelInfo(const std::string& buildingID) {
  const auto building = (*i->buildings)[buildingID];
  const bool upgrading = building["upgrading"].b();
  upgradePanel->show(upgrading);
  if (upgrading)
    upgradePanel->update(getCountdownText(building["upgradeUntil"].n() - i->d->serverTime),
                         u->buildingTexts->getBuildingUpgradeProcessByBID(buildingID));
  namePanel->update(u->buildingTexts->getBuildingNameByBID(buildingID) + " " +
                    u->buildingTexts->getBuildingLvByBID(buildingID));

  const bool isBank = building["type"].str() == "Bank";
  alchemyPanel->show(isBank);
  if (!isBank) return;
  const bool printing = building["printing"].b();
  if (printing)
    alchemyPanel->update(u->resourceTexts->getBankPrintTimeLeft(building),
                         u->resourceTexts->getBankPrintProcess(building));
  else
    alchemyPanel->rest("0:0:0");
  if (std::exchange(wasPrinting_, printing) && !printing) {  // the money is there
    coins->hide();
    coins->show();
  }
}

}  // namespace game
