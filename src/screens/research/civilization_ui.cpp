#include "data/analysis.h"
#include "data/database.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/animation.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/civilizations.h"
#include "rules/gem_offers.h"
#include "texts/building_texts.h"
#include "texts/research_texts.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "ui/requirement.h"
#include "ui/rows.h"
#include "ui/running_work.h"

namespace game {
namespace {

// The screen with all civilizations, and the chosen one: its story, and its requirements or countdown. The
// choice is kept while the screen is hidden.
class CtlCivilizationUI : public GameComponent {
 public:
  SCENE(Object, civilizations, upgradeNeedUI, upgradingUI);
  SCENE(ItemTile, civIcon);
  SCENE(Text, civTitle, civDesc);
  SCENE(CtlRequirement, price, laboratory);
  SCENE(Button, evolveButton);
  SCENE(RunningWork, running);
  ACTIONS(evolve, finishNow);

  void eachFrame() override;
  void evolve();
  void finishNow() { i->civilizations->gemRequestFinishCivilizationUpgrading(activeIndex); }

  int64_t activeIndex = 1;

 private:
  void showNeeds(Civilizations::State state);
};

// A civilization in the list.
class CtlCivilizationItem : public GameComponent {
 public:
  SCENE(ItemTile, civ);
  SCENE(Text, civName);
  SCENE(CtlCivilizationUI, civilizationUI);
  ACTIONS(choose);

  void fill(int64_t civilization);
  void choose() { civilizationUI->activeIndex = index_; }

 private:
  int64_t index_ = 0;
};
COMPONENT(CtlCivilizationItem);
COMPONENT(CtlCivilizationUI);

void CtlCivilizationItem::fill(int64_t civilization) {
  using enum Civilizations::State;
  index_ = civilization;
  const auto state = i->civilizations->getState(civilization);
  civ->fill({.picture = u->researchTexts->getCivilizationKeyNameByID(civilization),
             .quality = state == evolved    ? "Green"
                        : state == evolving ? "Purple"
                        : state == open     ? "Orange"
                                            : "",
             .isGrey = state != evolved && state != evolving});
  get<engine::Animation>()->play(state == evolving ? "runs" : "rest");
  civName->setText(u->researchTexts->getCivilizationNameByID(civilization));
  const bool chosen = civilization == civilizationUI->activeIndex;
  civName->setBold(chosen);
  get<Image>()->setSprite(chosen ? "card" : "none");
}

void CtlCivilizationUI::eachFrame() {
  using enum Civilizations::State;
  showRows<CtlCivilizationItem>(civilizations, "CivilizationItem", i->civilizations->all());

  const auto state = i->civilizations->getState(activeIndex);
  const auto& texts = *u->researchTexts;
  civIcon->fill({.picture = texts.getCivilizationKeyNameByID(activeIndex)});
  civTitle->setText(texts.getCivilizationNameByID(activeIndex));
  auto words = texts.getCivilizationDescByID(activeIndex);
  if (const auto bonus = texts.getCivilizationBonus(activeIndex); !bonus.empty()) words += "\n" + bonus;
  if (state == evolved) words += getGreenText(" " + text("Evolved"));
  if (state == locked)
    if (const auto first = i->civilizations->getForerunner(activeIndex))
      words += "\n" + getRedText(text("CivilizationFirst", {texts.getCivilizationNameByID(*first)}));
  civDesc->setText(words);
  upgradeNeedUI->show(state == locked || state == open);
  upgradingUI->show(state == evolving);
  const auto left = i->civilizations->getCountdown(activeIndex);
  running->set(left, i->gemOffers->calcTimeToGem(left));
  showNeeds(state);
}

void CtlCivilizationUI::showNeeds(Civilizations::State state) {
  const auto needed = i->civilizations->getLaboratoryLv(activeIndex);
  const bool paid = i->civilizations->checkPrice(activeIndex),
             high = i->d->db["buildings"]["evolutionLabLv"].n() >= needed;
  price->setThing("civilizationRes", text("CivPoints"));
  price->set(getNumberText(i->civilizations->getPrice(activeIndex)), paid);
  laboratory->setThing(u->buildingTexts->getBuildingSprite("EvolutionLab", needed),
                       u->buildingTexts->getBuildingNameByType("EvolutionLab"));
  laboratory->set(text("Lv", {std::to_string(needed)}), high);
  setUsable(*evolveButton, state == Civilizations::State::open && paid && high);
}

void CtlCivilizationUI::evolve() {
  i->civilizations->evolve(activeIndex);
  i->analysis->analysisEvent("CivEvole" + std::to_string(activeIndex), "", "", 1);
}

}  // namespace
}  // namespace game
