#include <algorithm>

#include "data/building_kinds.h"
#include "data/database.h"
#include "data/numbers.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "rules/buff_manager.h"
#include "rules/buildings.h"
#include "rules/production.h"
#include "rules/units.h"
#include "screens/buildings/building_portrait.h"
#include "screens/common/housing.h"
#include "texts/building_texts.h"
#include "texts/research_texts.h"
#include "texts/resource_texts.h"
#include "texts/unit_texts.h"
#include "ui/item_tile.h"
#include "ui/pictures.h"
#include "ui/popups.h"
#include "ui/rows.h"
#include "ui/stars.h"
#include "ui/text_bar.h"

namespace game {
namespace {

// The benefit of one building level, reached or still ahead.
struct LevelShown {
  std::string picture, title, desc;
  bool reached;
};
class LevelLine : public engine::Component {
 public:
  SCENE(Image, icon);
  SCENE(Text, title, desc);

  void fill(const LevelShown& level) {
    icon->setSprite(level.picture);
    icon->setAvailable(level.reached);
    get<Image>()->setAvailable(level.reached);
    title->setText(level.title);
    desc->setText(level.desc);
  }
};
COMPONENT(LevelLine);

// All about the building that was tapped: what it yields, keeps or houses.
class CtlBuildingPopupInfo : public GameComponent {
 public:
  SCENE(BuildingPortrait, portrait);
  SCENE(Text, buildingName, buildingDesc, resBoost, councilBuffDesc, heading);
  SCENE(BuildingFigure, production, storage, bankPrint, populationMax, populationCurrent);
  SCENE(Object, boost, units, lentUnits, levelView, levels, noBro, inBro);
  SCENE(Image, resBoostIcon, broIcon, broNation);
  SCENE(Text, broName, broCreatorName, broHonorNumber);

  void shown() override { eachFrame(); }
  void eachFrame() override;

 private:
  void showHeading(std::string_view type);
  void showYield(const std::string& type);
  void showPopulation(const std::string& type);
  void showUnits(const std::string& type);
  void showBrotherhood(bool isMinistry);
  void showLevels(const std::string& type, int64_t lv);
  std::vector<UnitLineShown> army() const;
  std::vector<UnitLineShown> lentArmy() const;
};

COMPONENT(CtlBuildingPopupInfo);

void CtlBuildingPopupInfo::eachFrame() {
  const auto& id = u->popups->building();
  const auto building = id.empty() ? XSONObject() : (*i->buildings)[id];
  if (!building.exists()) return;
  const auto type = building["type"].str();
  const auto lv = building["lv"].n();
  portrait->show(type, lv);
  buildingName->setText(u->buildingTexts->getBuildingNameByBID(id));
  buildingDesc->setText(u->buildingTexts->getBuildingDescByBID(id));
  showHeading(type);
  showYield(type);
  showPopulation(type);
  showUnits(type);
  showLevels(type, lv);
  showBrotherhood(type == "ForeignMinistry");
}

// The heading of the list or card below the figures.
void CtlBuildingPopupInfo::showHeading(std::string_view type) {
  constexpr std::pair<std::string_view, std::string_view> headings[] = {{"Barrack", "BarrackUnits"},
                                                                        {"BlackSuite", "SpyUnlockedSkills"},
                                                                        {"Intelligence", "IntelTitle"},
                                                                        {"ForeignMinistry", "BroInfo"}};
  const auto* found =
      std::ranges::find(headings, type, &std::pair<std::string_view, std::string_view>::first);
  heading->show(found != std::end(headings));
  if (heading->isOn()) heading->setText(text(found->second));
}

void CtlBuildingPopupInfo::showBrotherhood(bool isMinistry) {
  const bool member = i->brotherhood->isPlayerInBrotherhood();
  noBro->show(isMinistry && !member);
  inBro->show(isMinistry && member);
  if (!isMinistry || !member) return;
  const auto own = i->d->db["brotherhood"];
  broIcon->setSprite(getSprite(own["brotherhoodIcon"].str()));
  broNation->setSprite(getSprite(own["brotherhoodNation"].str("none")));
  broName->setText(engine::literal(own["brotherhoodName"].str()));
  broCreatorName->setText(engine::literal(own["president"].str()));
  broHonorNumber->setText(getNumberText(own["gloryMedals"].n()));
}

void CtlBuildingPopupInfo::showYield(const std::string& type) {
  const auto& texts = *u->buildingTexts;
  const auto resource = texts.getActiveBuildingResource();
  const auto* kind = buildingKind(type);
  const bool yields = kind && kind->yield.timesAnHour > 0;
  production->show(yields);
  storage->show(kind && !kind->yield.keeps.empty() && resource != "population");
  bankPrint->show(type == "Bank");
  boost->show(yields);
  if (resource.empty()) return;
  production->set(resource, texts.getActiveBuildingProduction(), texts.getActiveBuildingProductionProcess());
  storage->set(resource, texts.getActiveBuildingStorage(), texts.getActiveBuildingStorageProcess());
  const auto bank = (*i->buildings)[u->popups->building()];
  bankPrint->set(resource, u->resourceTexts->getBankPrintProduction(bank),
                 u->resourceTexts->getBankPrintProductionProcess(bank));
  if (!yields) return;
  resBoost->setText(u->resourceTexts->getBoostTotalText(resource));
  resBoostIcon->setAvailable(i->production->getBonus(resource) > 0);
  councilBuffDesc->show((type == "Bank" && i->bm->hasMoneyPolicyBonus()) ||
                        (type == "Factory" && i->bm->hasMaterialPolicyBonus()));
  councilBuffDesc->setText(u->resourceTexts->getSCBoostText(resource));
}

void CtlBuildingPopupInfo::showPopulation(const std::string& type) {
  const bool isCamp = type == "Camp", houses = isCamp || type == "BlackSuite";
  populationMax->show(houses);
  populationCurrent->show(houses);
  if (!houses) return;
  const auto& texts = *u->unitTexts;
  populationMax->set("population", u->buildingTexts->getActiveBuildingStorage(),
                     u->buildingTexts->getActiveBuildingStorageProcess());
  populationCurrent->set(
      "population", isCamp ? texts.getCurrentPopulationDesc() : texts.getCurrentSpyPopulationDesc(),
      isCamp ? i->units->getCurrentPopulationPercent() : texts.getCurrentSpyPopulationPercent());
}

void CtlBuildingPopupInfo::showUnits(const std::string& type) {
  units->show(type == "Barrack");
  if (units->isOn()) showRows<UnitLine>(units, "UnitLine", army());
  lentUnits->show(type == "Camp");
  if (lentUnits->isOn()) showRows<UnitLine>(lentUnits, "UnitLine", lentArmy());
}

std::vector<UnitLineShown> CtlBuildingPopupInfo::army() const {
  const auto& texts = *u->unitTexts;
  std::vector<UnitLineShown> army;
  for (UnitType type : unitTypes) {
    const bool known = i->units->isUnitTypeUnlocked(type);
    army.push_back({.picture = texts.getCurrentUnitImageByType(type),
                    .kind = texts.getUnitTypeShowName(type),
                    .name = known ? texts.getCurrentUnitShowNameByType(type) : "?",
                    .count = i->units->getUnitOwnedByType(type),
                    .stars = known ? texts.getUnitTypeStar(type) : 0,
                    .known = known});
  }
  return army;
}

// Units lent by the brotherhood live in the camp, too.
std::vector<UnitLineShown> CtlBuildingPopupInfo::lentArmy() const {
  const auto lent = i->d->db["units"]["broArmy"];
  if (!lent.exists() || !lent.HasField("own")) return {};
  const auto type = unitTypeNamed(lent["unitType"].str());
  if (!type) return {};
  const auto phase = lent["unitPhase"].n();
  return {{.picture = u->unitTexts->getUnitImageByTypePhase(*type, phase),
           .kind = text("BroUnits", {u->unitTexts->getUnitTypeShowName(*type)}),
           .name = u->unitTexts->getUnitShowNameByTypePhase(*type, phase),
           .count = lent["own"].n(),
           .stars = lent["star"].n(1)}};
}

void CtlBuildingPopupInfo::showLevels(const std::string& type, int64_t lv) {
  const bool spies = type == "BlackSuite", shown = spies || type == "Intelligence";
  levelView->show(shown);
  if (!shown) return;
  std::vector<LevelShown> all;
  for (int64_t level = 1; i->buildings->row(type, level).exists(); ++level) {
    const bool reached = level <= lv;
    if (spies)
      all.push_back({u->unitTexts->getSpySkillImageByLv(level),
                     reached ? u->unitTexts->getSpySkillNameByLv(level) : "?",
                     reached ? u->unitTexts->getSpySkillDescByLv(level) : "", reached});
    else
      all.push_back({"star", text("Lv", {std::to_string(level)}),
                     u->researchTexts->getIntelligenceDescByLv(level), reached});
  }
  showRows<LevelLine>(levels, "LevelLine", all);
}

}  // namespace
}  // namespace game
