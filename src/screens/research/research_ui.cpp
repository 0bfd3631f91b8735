#include "data/database.h"
#include "data/numbers.h"
#include "data/strategies.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/gem_offers.h"
#include "rules/research.h"
#include "texts/research_texts.h"
#include "ui/amount.h"
#include "ui/cover.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "ui/requirement.h"
#include "ui/rows.h"
#include "ui/running_work.h"
#include "ui/text_bar.h"

namespace game {
namespace {

// The screen with strategies and magic; always opens at the strategies.
class CtlResearchUI : public GameComponent {
 public:
  void shown() override { object().call("openPage", "strategy"); }
};
COMPONENT(CtlResearchUI);

// A strategy: its strength, and what its next upgrade requires.
class CtlStrategyItem : public GameComponent {
 public:
  SCENE(Image, card);
  SCENE(ItemTile, strategyIcon);
  SCENE(Text, strategyName, strategyDesc);
  SCENE(TextBar, strategyPower);
  SCENE(Object, progress, upgradePanel);
  SCENE(CtlRequirement, material, civilizationRes);
  SCENE(Button, upgradeButton);
  SCENE(RunningWork, upgradingPanel);
  SCENE(Cover, coverUI);
  ACTIONS(upgrade, finishNow);

  void fill(std::string_view strategy);
  void upgrade();
  void finishNow() { i->research->gemRequestFinishStrategyUpgrading(strategy_); }

 private:
  void showUpgrade();
  std::string strategy_;
};
COMPONENT(CtlStrategyItem);

void CtlStrategyItem::fill(std::string_view strategy) {
  strategy_ = strategy;
  const auto& texts = *u->researchTexts;
  card->setSprite(strategy_ + "Card");
  strategyIcon->fill({.picture = strategy_});
  strategyName->setText(texts.getStrategyShowName(strategy_));
  strategyDesc->setText(texts.getStrategyDesc(strategy_));
  strategyPower->set(texts.getStrategyStrengthProcess(strategy_),
                     text("StrategyPower") + " : " + texts.getStrategyStrength(strategy_));
  showUpgrade();
  const auto needed = i->research->getStrategyLv(strategy_);
  const bool open = i->d->db["buildings"]["intelligenceLv"].n() >= needed;
  progress->show(open);
  open ? coverUI->lift() : coverUI->lock(text("Lv", {std::to_string(needed)}));
}

void CtlStrategyItem::showUpgrade() {
  const auto left = i->research->getStrategyUpgradeCountdown(strategy_);
  upgradingPanel->set(left, i->gemOffers->calcTimeToGem(left));
  const auto step = i->research->getStrategyUpgrade(strategy_);
  upgradePanel->show(step && !i->research->isStrategyUpgrading(strategy_));
  if (!step) return;
  material->set(getNumberText(step->material), step->materialCheck);
  civilizationRes->set(getNumberText(step->civilizationRes), step->civilizationResCheck);
  setUsable(*upgradeButton, step->isPossible() && i->research->checkStrategyUpgradeVacancy());
}

void CtlStrategyItem::upgrade() {
  const bool begun = i->research->upgradeStrategy(strategy_);
  u->say(begun ? "StrategyUpgrading" : "StrategyCantUpgrade!", begun ? Tone::good : Tone::bad);
}

class CtlStrategyUI : public GameComponent {
 public:
  SCENE(Object, strategies, oneStrategy);

  void eachFrame() override {
    oneStrategy->show(!i->research->checkStrategyUpgradeVacancy());
    showRows<CtlStrategyItem>(strategies, "StrategyItem", strategyNames);
  }
  void hidden() override { oneStrategy->hide(); }
};
COMPONENT(CtlStrategyUI);

// A magic: its effect, and the time until that ends.
class CtlMagicItem : public GameComponent {
 public:
  SCENE(ItemTile, magicIcon);
  SCENE(Image, ring);  // filled by the share of time that is left
  SCENE(Text, magicName, magicDesc);
  SCENE(TextBar, magicCountdown);
  SCENE(Object, activateButton);
  SCENE(Amount, activatePrice);
  ACTIONS(activate);

  void fill(const std::string& scroll);
  void activate();

 private:
  std::string scroll_;
};
COMPONENT(CtlMagicItem);

void CtlMagicItem::fill(const std::string& scroll) {
  scroll_ = scroll;
  const auto& texts = *u->researchTexts;
  const auto left = i->research->getMagicCountdown(scroll);
  const auto part = float(left) / float(Research::magicDuration);
  magicIcon->fill({.picture = texts.getMagicIcon(scroll)});
  ring->show(left > 0);
  ring->setFill(part);
  magicName->setText(texts.getMagicShowName(scroll));
  magicDesc->setText(texts.getMagicDesc(scroll));
  magicCountdown->set(part, texts.getMagicCountdown(scroll));
  activatePrice->set(Research::magicGemCost);
  setUsable(*activateButton->get<Button>(), i->research->checkMagicGemCost());
}

void CtlMagicItem::activate() {
  const auto spell = i->research->useMagic(scroll_);
  if (spell.worked)
    u->toast(spell.words, Tone::good);
  else
    u->say("MagicActivateFailed", Tone::bad);
}

// Leaves out the golden era, which has no effect.
class CtlMagicUI : public GameComponent {
 public:
  SCENE(Object, magics);

  void eachFrame() override {
    std::vector<std::string> scrolls;
    for (int number = 1; number <= Research::lastMagic; ++number)
      if (number != Research::goldenEra) scrolls.push_back("scroll" + std::to_string(number));
    showRows<CtlMagicItem>(magics, "MagicItem", scrolls);
  }
};
COMPONENT(CtlMagicUI);

}  // namespace
}  // namespace game
