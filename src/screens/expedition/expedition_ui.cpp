#include "data/database.h"
#include "data/numbers.h"
#include "data/times.h"
#include "engine/animation.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/expedition.h"
#include "rules/units.h"
#include "screens/battle/army_row.h"
#include "texts/unit_texts.h"
#include "ui/amount.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/popups.h"
#include "ui/ready_chest.h"
#include "ui/rows.h"
#include "ui/stars.h"
#include "ui/text_bar.h"
#include "ui/unit_cell.h"

namespace game {
namespace {

// The panel with the details of one enemy army of an expedition.
class CtlExpeditionArmyUI : public GameComponent {
 public:
  SCENE(Text, armyTitle, nationName);
  SCENE(Object, enemyUnits);

  void open(const std::string& id) {
    id_ = id;
    u->openOver(object().name());
  }
  void eachFrame() override;

 private:
  std::string id_;
};
COMPONENT(CtlExpeditionArmyUI);

void CtlExpeditionArmyUI::eachFrame() {
  for (const auto& opponent : i->expedition->opponents()) {
    if (opponent.id != id_) continue;
    const auto info = opponent.record["playerInfo"];
    const auto country = info["nation"].str("");
    armyTitle->setText(engine::literal(info["username"].str("")));
    nationName->setText(country.empty() ? "- -" : text(country));
    auto units = Opponents::getBattleUnitsInfo(opponent.record);
    std::erase_if(units, [](const auto& kind) { return kind.count < 1; });
    showRows<CtlBattleIntelItem>(enemyUnits, "ArmyRow", units);
  }
}

// One enemy army of an expedition, the battle with it, and its reward.
class CtlExpeditionEnemyUI : public GameComponent {
 public:
  SCENE(Image, nation, camp, arrow);
  SCENE(Text, playerName);
  SCENE(Object, enemyArmy, battlingCover, battleResultCover, resetUI, expeditionResetBtn);
  SCENE(TextBar, battleProcess);
  SCENE(CtlStars, stars);
  SCENE(ReadyChest, battleChest);
  SCENE(Amount, expeditionResetPrice);
  SCENE(CtlExpeditionArmyUI, expeditionArmyUI);
  ACTIONS(look, claimRewards, tryResurrect);

  void fill(const Expedition::Opponent& opponent);
  void look() { expeditionArmyUI->open(id_); }
  void claimRewards() { i->expedition->claimRewards(id_); }
  void tryResurrect();

 private:
  void showBattle(const Expedition::Opponent& opponent);

  std::string id_;
};
COMPONENT(CtlExpeditionEnemyUI);

void CtlExpeditionEnemyUI::fill(const Expedition::Opponent& opponent) {
  id_ = opponent.id;
  const auto info = opponent.record["playerInfo"];
  playerName->setText(engine::literal(info["username"].str("")));
  nation->setSprite(getSprite(info["nation"].str("")));
  std::vector<UnitShown> units;
  for (const auto& kind : Opponents::getBattleUnitsInfo(opponent.record))
    if (kind.count > 0)
      units.push_back({u->unitTexts->getUnitImageByTypePhase(kind.type, kind.phase), kind.count, kind.stars});
  showRows<UnitCell>(enemyArmy, "CampUnit", units);
  showBattle(opponent);
}

void CtlExpeditionEnemyUI::showBattle(const Expedition::Opponent& opponent) {
  using enum Expedition::Opponent::State;
  constexpr double whole = 10'000;
  const bool isOver = opponent.state == won || opponent.state == lost;
  camp->show(opponent.state == ahead);
  battlingCover->show(opponent.state == fighting);
  battleProcess->set(1 - double(opponent.left) / whole, getCountdownText(opponent.left));
  battleResultCover->show(isOver);
  stars->setCount(opponent.stars);
  battleChest->show(opponent.state == won);
  battleChest->hop(opponent.isChestClosed);
  battleChest->chest->setSprite(opponent.isChestClosed ? "campaignChest" : "campaignChestOpen");
  arrow->show(!opponent.isLast);
  arrow->setAvailable(opponent.state == won);
  arrow->get<engine::Animation>()->play(opponent.state == won ? "next" : "rest");

  resetUI->show(opponent.state == lost);
  if (opponent.state != lost) return;
  expeditionResetPrice->set(i->expedition->getResurrectPrice());
  setUsable(*expeditionResetBtn->get<Button>(), i->expedition->canResurrect());
}

void CtlExpeditionEnemyUI::tryResurrect() {
  u->ask(text("ResurrectHint", {getNumberText(i->expedition->getResurrectPrice())}), this,
         [this] { i->expedition->confirmResurrect(); });
}

// The expedition's screen: the enemy armies in their order, and the player's own army below.
class CtlExpeditionUI : public GameComponent {
 public:
  SCENE(Object, enemyList, unitLeftUI, preparing);
  SCENE(Button, attackButton);
  ACTIONS(startBattle, quit);

  void eachFrame() override;
  void startBattle() { i->expedition->startBattle(); }
  void quit();
};
COMPONENT(CtlExpeditionUI);

void CtlExpeditionUI::eachFrame() {
  const auto& expedition = *i->expedition;
  showRows<CtlExpeditionEnemyUI>(enemyList, "ExpeditionCamp", expedition.opponents());
  const auto army = expedition.army();
  std::vector<UnitShown> units;
  for (UnitType type : unitTypes)
    units.push_back({u->unitTexts->getCurrentUnitImageByType(type), army[type],
                     u->unitTexts->getUnitTypeStar(type), !i->units->isUnitTypeUnlocked(type)});
  showRows<UnitCell>(unitLeftUI, "UnitCell", units);
  preparing->show(expedition.status() == Expedition::Status::preparing);
  setUsable(*attackButton, expedition.isReadyToStart());
}

// Asks whether to end the expedition; without that it goes on in the background.
void CtlExpeditionUI::quit() {
  const auto leave = [this] { u->close(object().name()); };
  if (i->expedition->status() == Expedition::Status::preparing) return leave();
  const auto end = [this, leave] {
    i->expedition->confirmQuit();
    leave();
  };
  u->popups->ask(text("QuitExpeditionHint"), this, end, leave);
}

}  // namespace
}  // namespace game
