#include "screens/training/train_item.h"

#include "data/numbers.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/units.h"
#include "texts/unit_texts.h"

namespace game {

COMPONENT(CtlTrainItem);

void CtlTrainItem::created() {
  type_ = unitTypeNamed(unitType).value();
  openText_ = unitName->colour();
}

void CtlTrainItem::setArmy(Training::Army army) {
  army_ = army;
  const bool inCamp = army != Training::Army::expedition;
  count->openEnd = !inCamp;
  populationIcon->show(inCamp);
  populationNumber->show(inCamp);
}

void CtlTrainItem::eachFrame() {
  const bool unlocked = i->units->isUnitTypeUnlocked(type_);
  for (const auto& icon : {unitIcon, resIcon, timeSandIcon, populationIcon}) icon->setAvailable(unlocked);
  get<Image>()->setTint({1, 1, 1, unlocked ? 1.0f : 0.0f});
  textBG->setTint(unlocked ? openPlate : lockedPlate);
  unitName->setColour(unlocked ? openText_ : lockedText);
  const auto free = i->training->getFreePopulation(army_),
             one = i->units->getCurrentUnitPopulationByType(type_);
  count->setUsable(unlocked && free >= one);
  count->setRoom(free, one);
  stars->setCount(unlocked ? u->unitTexts->getUnitTypeStar(type_) : 0);
  unlocked ? showUnit() : showLocked();
}

void CtlTrainItem::showUnit() {
  const auto& texts = *u->unitTexts;
  unitIcon->setSprite(texts.getCurrentUnitImageByType(type_));
  unitName->setText(texts.getCurrentFullName(type_));
  resNumber->setText(texts.getCurrentUnitPriceByType(type_));
  timeSandNumber->setText(texts.getCurrentUnitTimeSandByType(type_));
  populationNumber->setText(texts.getCurrentUnitPopulationByType(type_));
  ownCount->setText(getNumberText(i->training->getOwned(type_, army_)));
}

void CtlTrainItem::showLocked() {
  unitIcon->setSprite(u->unitTexts->getUnitImageByTypePhase(type_, 1));
  unitName->setText(u->unitTexts->getUnlockNotice(type_));
  for (const auto& number : {resNumber, timeSandNumber, populationNumber, ownCount}) number->setText("0");
}

}  // namespace game
