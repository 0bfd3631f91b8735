#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/text.h"
#include "rules/buff_manager.h"
#include "rules/buildings.h"
#include "screens/buildings/building_portrait.h"
#include "texts/building_texts.h"
#include "ui/marks.h"
#include "ui/popups.h"
#include "ui/requirement.h"

namespace game {
namespace {

// The screen to upgrade a building: what the next level brings, and what it requires.
class CtlBuildingPopupUpgrade : public GameComponent {
 public:
  SCENE(BuildingPortrait, now, next);
  SCENE(Text, upgradeNotice, upgradeTime);
  SCENE(CtlRequirement, requireMaterial, requireLevel, requireCivilization, requireUnitStar);
  SCENE(Button, upgradeButton);
  SCENE(Object, shopButton);  // shown instead while something is missing
  SCENE(Object, shopUI);
  ACTIONS(upgrade, openShop);

  void eachFrame() override;
  void upgrade();
  void openShop();

 private:
  void showTime(std::string_view type);
  void showNeeds(const Buildings::Upgrade& upgrade, bool isPalace);
};

COMPONENT(CtlBuildingPopupUpgrade);

void CtlBuildingPopupUpgrade::eachFrame() {
  const auto& id = u->popups->building();
  const auto building = (*i->buildings)[id];
  const auto upgrade = i->buildings->getUpgrade(id);
  if (!building.exists() || !upgrade) return;
  const auto type = building["type"].str();
  const auto lv = building["lv"].n();
  now->show(type, lv);
  next->show(type, lv + 1);
  upgradeNotice->setText(u->buildingTexts->getBuildingUpgradeNoticeByBID(id));
  showTime(type);
  showNeeds(*upgrade, type == "Palace");
  setUsable(*upgradeButton, upgrade->isPossible());
  upgradeButton->show(upgrade->isPossible());
  shopButton->show(!upgrade->isPossible());
}

// Shows the table's build time, and by how many percent bonuses reduce it.
void CtlBuildingPopupUpgrade::showTime(std::string_view type) {
  const auto less = rounded((1 - i->bm->getUpgradeTimeFactor(type)) * 100);
  upgradeTime->setText(u->buildingTexts->getBuildingUpgradeTimeByBID(u->popups->building()) +
                       (less < 1 ? "" : getGreenText(" - " + std::to_string(less) + "%")));
}

void CtlBuildingPopupUpgrade::showNeeds(const Buildings::Upgrade& upgrade, bool isPalace) {
  const auto& texts = *u->buildingTexts;
  requireMaterial->set(getNumberText(upgrade.material), upgrade.materialCheck);
  requireLevel->setThing(isPalace ? "Lv" : texts.getBuildingSprite("Palace", upgrade.level));
  requireLevel->set(
      isPalace ? texts.getActiveBuildingUpgradePrestige() : texts.getActiveBuildingUpgradePalace(),
      upgrade.levelCheck);
  requireCivilization->show(upgrade.civilization != 0);
  requireCivilization->set(texts.getActiveBuildingUpgradeCiv(), upgrade.civilizationCheck);
  requireUnitStar->show(!upgrade.unit.empty());
  requireUnitStar->setThing(upgrade.unit);
  requireUnitStar->set(texts.getActiveBarrackUnitStar(), upgrade.starsCheck);
}

void CtlBuildingPopupUpgrade::upgrade() {
  i->buildings->upgrade(u->popups->building());
  u->close();
}

// Opens the shop at the page with what is missing: experience is sold on the page "item".
void CtlBuildingPopupUpgrade::openShop() {
  const auto& id = u->popups->building();
  const auto upgrade = i->buildings->getUpgrade(id);
  const bool needsExperience =
      (*i->buildings)[id]["type"].str() == "Palace" && upgrade && !upgrade->levelCheck;
  shopUI->call("openPage", needsExperience ? "item" : "resource");
  u->openOver("shopUI");
}

}  // namespace
}  // namespace game
