#include "data/database.h"
#include "data/typed_text.h"
#include "engine/text.h"
#include "rules/units.h"
#include "screens/common/unit_info.h"
#include "texts/unit_texts.h"
#include "ui/item_tile.h"
#include "ui/rows.h"
#include "ui/tabs.h"

namespace game {
namespace {

// The barrack's three pages: training, the attributes of the player's units, and which type each one beats
// best.
class CtlBarrackTrain : public GameComponent {
 public:
  SCENE(Object, counterTab);

  void eachFrame() override {
    const auto counters = i->d->db["gameSettings"]["unitCounter"];
    counterTab->show(counters.exists() && counters["enabled"].b(false));
    if (!counterTab->isOn() && get<Tabs>()->page == "counter") object().call("openPage", "train");
  }
};
COMPONENT(CtlBarrackTrain);

// The attributes of all units that the player can train.
class CtlUnitInfoUI : public GameComponent {
 public:
  SCENE(Object, unitCards);

  void eachFrame() override {
    std::vector<ArmyEntry> army;
    for (UnitType type : unitTypes)
      if (i->units->isUnitTypeUnlocked(type))
        army.push_back({std::string(nameOf(type)), i->d->db["units"][nameOf(type)]});
    showRows<CtlUnitInfo>(unitCards, "UnitInfo", army);
  }
};
COMPONENT(CtlUnitInfoUI);

// A unit type, the type that it beats best, and its bonus against that.
class CtlUnitBonusAtk : public GameComponent {
 public:
  SCENE(ItemTile, unitIcon, targetIcon);
  SCENE(Text, unitTypeName, targetName, bonusAtk);

  void fill(UnitType type);
};
COMPONENT(CtlUnitBonusAtk);

void CtlUnitBonusAtk::fill(UnitType type) {
  const auto counters = i->d->db["gameSettings"]["unitCounter"];
  const std::string kind(nameOf(type));
  const auto target = unitTypeNamed(counters[kind + "Target"].str()).value();
  const auto& texts = *u->unitTexts;
  unitIcon->fill({.picture = texts.getCurrentUnitImageByType(type)});
  targetIcon->fill({.picture = texts.getCurrentUnitImageByType(target)});
  unitTypeName->setText(texts.getUnitTypeShowName(type));
  targetName->setText(texts.getUnitTypeShowName(target));
  bonusAtk->setText(text("UnitBonusAtkInfo", {getGreenText(std::to_string(counters[kind + "Bonus"].n())),
                                              getRedText(texts.getUnitTypeShowName(target))}));
}

class CtlUnitCounters : public GameComponent {
 public:
  SCENE(Object, counters);
  void eachFrame() override { showRows<CtlUnitBonusAtk>(counters, "UnitCounter", unitTypes); }
};
COMPONENT(CtlUnitCounters);

}  // namespace
}  // namespace game
