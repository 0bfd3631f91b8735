#include "screens/training/train_item.h"

#include <algorithm>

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

void CtlTrainItem::setPopulationShown(bool yes) {
  populationIcon->show(yes);
  populationNumber->show(yes);
}

void CtlTrainItem::setCostShown(bool yes) {
  for (const auto& icon : {resIcon, timeSandIcon}) icon->show(yes);
  for (const auto& number : {resNumber, timeSandNumber}) number->show(yes);
}

void CtlTrainItem::fill(const XSONObject& unit, std::string_view own, int64_t room) {
  const auto phase = unit.exists() ? unit["unitPhase"].n() : 0;  // a brotherhood may have none of a kind
  const bool unlocked = phase > 0;
  for (const auto& icon : {unitIcon, resIcon, timeSandIcon, populationIcon}) icon->setAvailable(unlocked);
  get<Image>()->setTint({1, 1, 1, unlocked ? 1.0f : 0.0f});
  textBG->setTint(unlocked ? openPlate : lockedPlate);
  unitName->setColour(unlocked ? openText_ : lockedText);
  for (const auto& number : {resNumber, timeSandNumber, populationNumber, ownCount})
    number->setColour(unlocked ? openText_ : lockedNumber);
  const auto population = i->units->getUnitPopulationByTypePhase(unitType, phase);
  count->setUsable(unlocked);
  count->setRoom(room, population);
  stars->setCount(unlocked ? unit["star"].n(0) : 0);
  ownCount->setText(own);
  unlocked ? showUnit(unit, population) : showLocked();
}

void CtlTrainItem::showUnit(const XSONObject& unit, int64_t population) {
  const auto phase = unit["unitPhase"].n();
  unitIcon->setSprite(u->unitTexts->getUnitImageByTypePhase(type_, phase));
  unitName->setText(u->unitTexts->getFullName(type_, phase));
  resNumber->setText(getNumberText(unit["price"].n()));
  timeSandNumber->setText(getNumberText(unit["trainTime"].n()));
  populationNumber->setText(getNumberText(population));
}

void CtlTrainItem::showLocked() {
  unitIcon->setSprite(u->unitTexts->getUnitImageByTypePhase(type_, 1));
  unitName->setText(ofBrotherhood ? "?" : u->unitTexts->getUnlockNotice(type_));
  for (const auto& number : {resNumber, timeSandNumber, populationNumber}) number->setText("0");
}

PerUnitType<int64_t> amountsIn(const List<CtlTrainItem>& rows) {
  PerUnitType<int64_t> amounts{};
  for (const auto& row : rows) amounts[row->type()] = row->count->amount();
  return amounts;
}

bool isAnyChosen(const List<CtlTrainItem>& rows) {
  return std::ranges::any_of(rows, [](const auto& row) { return row->count->amount() > 0; });
}

void resetAll(const List<CtlTrainItem>& rows) {
  for (const auto& row : rows) row->count->reset();
}

}  // namespace game
