#include "data/database.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/bro_army.h"
#include "rules/brotherhood.h"
#include "screens/common/housing.h"
#include "screens/common/unit_info.h"
#include "screens/training/train_item.h"
#include "texts/unit_texts.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/requirement.h"
#include "ui/rows.h"
#include "ui/wait.h"

namespace game {
namespace {

// The brotherhood's barrack. Players who still have borrowed units can't borrow others.
class CtlBroBarrackUI : public GameComponent {
 public:
  ACTIONS(openBorrowUI);

  void openBorrowUI() {
    if (i->broArmy->hasBorrowedUnits()) return u->say("BorrowNeedEmpty", Tone::bad);
    object().call("openPage", "borrow");
  }
};
COMPONENT(CtlBroBarrackUI);

// The page to train units of the brotherhood. All members see it, but only the president can train.
class CtlBroTrainUI : public GameComponent {
 public:
  SCENE(List<CtlTrainItem>, rows);
  SCENE(CtlRequirement, money, timeSand, population);
  SCENE(Text, why);
  SCENE(Button, trainButton);
  ACTIONS(train);

  void created() override {
    for (const auto& row : rows) row->ofBrotherhood = true;
  }
  void shown() override { resetAll(rows); }
  void eachFrame() override;
  void train() {
    if (i->broArmy->broTrain(amountsIn(rows))) u->say("BroTroopsTrained", Tone::good);
  }
};
COMPONENT(CtlBroTrainUI);

void CtlBroTrainUI::eachFrame() {
  const bool leads = i->brotherhood->isPresident();
  for (const auto& row : rows) {
    const auto unit = i->d->db["brotherhood"]["units"][row->unitType];
    row->fill(unit, getNumberText(i->broArmy->getBroUnitAttribute(row->type(), "own")),
              i->broArmy->getBroPopulationLeft());
    if (!leads) row->count->setUsable(false);
  }
  const auto cost = i->broArmy->getBroTrainCost(amountsIn(rows));
  money->set(getNumberText(cost.money), cost.moneyCheck);
  timeSand->set(getNumberText(cost.timeSand), cost.timeSandCheck);
  population->set(getNumberText(cost.population) + "/" + getNumberText(cost.freePopulation),
                  cost.populationCheck);
  why->show(!leads || cost.freePopulation <= 0);
  why->setText(text(leads ? "CampFull" : "LeaderDecides"));
  setUsable(*trainButton, leads && isAnyChosen(rows) && cost.isPossible());
}

// The units in the brotherhood's barrack, and how much room it has.
class CtlBroCampInfo : public GameComponent {
 public:
  SCENE(Image, broIcon);
  SCENE(Text, barrackLv);
  SCENE(BuildingFigure, populationMax, populationCurrent);
  SCENE(Object, units);

  void eachFrame() override;
};
COMPONENT(CtlBroCampInfo);

void CtlBroCampInfo::eachFrame() {
  const auto& army = *i->broArmy;
  const auto& texts = *u->unitTexts;
  broIcon->setSprite(getSprite(i->d->db["brotherhood"]["brotherhoodIcon"].str()));
  barrackLv->setText(text("Lv", {std::to_string(army.getBroBarrackLv())}));
  const auto show = [](BuildingFigure& figure, int64_t now, int64_t most) {
    figure.set("population", getNumberText(now) + "/" + getNumberText(most),
               most > 0 ? float(now) / float(most) : 0);
  };
  show(*populationMax, army.getBroMaxPopulation(), army.getBroMaxLvPopulation());
  show(*populationCurrent, army.getBroCurrentPopulation(), army.getBroMaxPopulation());

  std::vector<UnitLineShown> all;
  for (UnitType type : unitTypes) {
    const bool known = army.isBroUnitTypeUnlocked(type);
    const auto phase = known ? army.getBroUnitAttribute(type, "unitPhase") : 1;
    all.push_back({.picture = texts.getUnitImageByTypePhase(type, phase),
                   .kind = texts.getUnitTypeShowName(type),
                   .name = known ? texts.getUnitShowNameByTypePhase(type, phase) : "?",
                   .count = army.getBroUnitAttribute(type, "own"),
                   .stars = known ? army.getBroUnitAttribute(type, "star") : 0,
                   .known = known});
  }
  showRows<UnitLine>(units, "UnitLine", all);
}

// Attributes of the brotherhood's units.
class CtlBroUnitInfoUI : public GameComponent {
 public:
  SCENE(Object, unitCards);

  void eachFrame() override {
    std::vector<ArmyEntry> army;
    for (UnitType type : unitTypes)
      if (i->broArmy->isBroUnitTypeUnlocked(type))
        army.push_back({std::string(nameOf(type)), i->d->db["brotherhood"]["units"][nameOf(type)], false});
    showRows<CtlUnitInfo>(unitCards, "UnitInfo", army);
  }
};
COMPONENT(CtlBroUnitInfoUI);

// The page to upgrade the brotherhood's barrack, for more room and a new unit.
class CtlBroBarrackUpgrade : public GameComponent {
 public:
  SCENE(Image, broIcon);
  SCENE(Text, currentLv, nextLv, notice);
  SCENE(Object, levels, leaderDecides);
  SCENE(CtlRequirement, material, timeSand, brotherhoodLv);
  SCENE(Button, upgradeButton);
  ACTIONS(doUpgrade);

  void eachFrame() override;
  void doUpgrade() {
    if (i->broArmy->upgradeBroBarrack()) u->wait->until("brotherhoodBarrackUpgrade");
  }
};
COMPONENT(CtlBroBarrackUpgrade);

void CtlBroBarrackUpgrade::eachFrame() {
  const auto icon = i->d->db["brotherhood"]["brotherhoodIcon"].str();
  const auto next = i->broArmy->getUpgrade();
  broIcon->setSprite(getSprite(icon));
  levels->show(next.has_value());
  notice->setText(next ? text("BroBarrackUpgradeHint") : getLightGreenText(text("BroBarrackMax")));
  brotherhoodLv->setThing(icon);
  const bool leads = i->brotherhood->isPresident();
  setUsable(*upgradeButton, next && next->isPossible() && leads);
  leaderDecides->show(next && !leads);
  if (!next) {
    for (const auto& need : {material, timeSand, brotherhoodLv}) need->set("- -", true);
    return;
  }
  currentLv->setText(text("Lv", {std::to_string(next->lv - 1)}));
  nextLv->setText(text("Lv", {std::to_string(next->lv)}));
  material->set(getNumberText(next->material), next->materialCheck);
  timeSand->set(getNumberText(next->timeSand), next->timeSandCheck);
  brotherhoodLv->set(text("LvOf", {text("Brotherhood"), std::to_string(next->brotherhoodLv)}), next->lvCheck);
}

}  // namespace
}  // namespace game
