#include <algorithm>

#include "data/numbers.h"
#include "data/times.h"
#include "engine/animation.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/arena.h"
#include "rules/attack.h"
#include "rules/opponents.h"
#include "texts/player_texts.h"
#include "ui/amount.h"
#include "ui/banners.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"

namespace game {
namespace {

// A card with a player whose place in the arena can be fought for, or an empty card.
class CtlArenaTarget : public GameComponent {
 public:
  struct Shown {
    std::string id = "";  // empty for an empty card
    XSONObject record = XSONObject::obj();
  };
  SCENE(Image, Nation, BroIcon, attackCheck);
  SCENE(Text, Rank, NationName, PlayerLv, PlayerName, BroName);
  SCENE(Object, attackBtn);
  SCENE(Amount, attackCost);
  ACTIONS(openAttackUI);

  void fill(const Shown& target);
  void openAttackUI();

 private:
  void showPlayer(const XSONObject& record);
  void showNobody();

  std::string targetUUID_;
};
COMPONENT(CtlArenaTarget);

void CtlArenaTarget::fill(const Shown& target) {
  targetUUID_ = target.id;
  const bool isAnyone = !target.id.empty();
  get<Image>()->setAvailable(isAnyone);
  isAnyone ? showPlayer(target.record) : showNobody();
}

void CtlArenaTarget::showPlayer(const XSONObject& record) {
  const auto info = record["playerInfo"], brotherhood = record["brotherhood"];
  const auto nation = info["nation"].str("");
  const bool isMember = brotherhood.exists();
  Nation->setSprite(getSprite(nation));
  Rank->setText(std::to_string(record["arenaRank"].n()));
  PlayerName->setText(engine::literal(info["username"].str("")));
  NationName->setText(nation.empty() ? "" : text(nation));
  PlayerLv->setText(text("PlayerLvNr", {PlayerTexts::getPlayerLvByPrestige(info["prestige"].n(1))}));
  BroIcon->show(isMember);
  BroIcon->setSprite(isMember ? getSprite(brotherhood["brotherhoodIcon"].str("")) : "none");
  BroName->setText(isMember ? engine::literal(brotherhood["brotherhoodName"].str("")) : "");

  const auto cost = i->arena->getArenaAttackCost();
  attackCost->set(cost.resource, cost.amount);
  setCheck(*attackCheck, cost.isEnough);
  setUsable(*attackBtn->get<Button>(), cost.isEnough);
}

void CtlArenaTarget::showNobody() {
  Nation->setSprite("nobody");
  BroIcon->hide();
  attackCost->icon->setSprite(getSprite("timeSand"));
  setCheck(*attackCheck, true);
  for (const auto& line : {Rank, PlayerName, NationName, PlayerLv, BroName, attackCost->number})
    line->setText("- -");
  setUsable(*attackBtn->get<Button>(), false);
}

void CtlArenaTarget::openAttackUI() {
  if (!i->opponents->isOppCacheValid("arena")) return u->say("TimeoutRematch", Tone::bad);
  if (i->attack->checkCanBattle()) i->opponents->challenge("arena", targetUUID_);
}

// The screen with the players who can be challenged in the arena.
class CtlArenaMatchUI : public GameComponent {
 public:
  SCENE(Object, targetList, waitAnimationUI, top1Cover);
  SCENE(Text, cheaperIn, chanceLeft);
  SCENE(Button, matchBtn);
  SCENE(Amount, matchCost);
  SCENE(Image, matchCheck);
  ACTIONS(reMatch);

  void eachFrame() override;
  void reMatch() { i->arena->reMatch(); }

 private:
  void showTargets(const XSONObject& match);
  bool helpShown_ = false;
};
COMPONENT(CtlArenaMatchUI);

void CtlArenaMatchUI::eachFrame() {
  const auto& arena = *i->arena;
  const auto& match = i->opponents->arenaMatchData();
  if (waitAnimationUI->isOn() && !arena.isMatchAwaited()) engine::forgetTap();
  waitAnimationUI->show(arena.isMatchAwaited());
  matchCost->set(arena.getArenaSearchCost());
  setCheck(*matchCheck, arena.isArenaSearchTSEnough());
  setUsable(*matchBtn, arena.isArenaSearchTSEnough() && !arena.isMatchAwaited());
  const auto left = arena.getAttacksLeft();
  cheaperIn->show(left <= 0);
  chanceLeft->setText(left > 0 ? std::to_string(left) : getCountdownText(arena.getResetCountdown()));
  const bool isFirst = match.exists() && match["arenaRank"].n() == 1;
  top1Cover->show(isFirst);
  matchBtn->object().show(!isFirst);  // the first in the arena has nobody to search for
  showTargets(match);
  if (match.exists() && !std::exchange(helpShown_, true))
    u->banners->addHelpMessage(text("HelpArenaRule1"), "HelpArenaRule1", 2);
}

void CtlArenaMatchUI::showTargets(const XSONObject& match) {
  constexpr size_t places = 5;
  std::vector<CtlArenaTarget::Shown> targets;
  if (match.exists() && match.HasField("matchData"))
    for (const auto& [id, record] : match["matchData"]) targets.push_back({id, record});
  targets.resize(std::max(targets.size(), places));
  showRows<CtlArenaTarget>(targetList, "ArenaTarget", targets);
}

}  // namespace
}  // namespace game
