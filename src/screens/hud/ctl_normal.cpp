#include "data/database.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "game/hubs.h"
#include "rules/vip.h"
#include "screens/hud/main_button.h"
#include "texts/battle_texts.h"
#include "texts/council_texts.h"
#include "texts/player_texts.h"
#include "ui/pictures.h"
#include "ui/popups.h"
#include "ui/text_bar.h"

namespace game {
namespace {

// The HUD over the city: player data, countdowns, and the main buttons.
class CtlNormal : public GameComponent {
 public:
  SCENE(Object, UINormal, buttonRow, bindContainer, notInBattle, temp);
  SCENE(TextBar, playerLv, vipLv, matchBattle);
  SCENE(List<MainButton>, uiButtons);
  SCENE(Text, playerName, gloryMedals, honorStageTitle, nationAbbr);
  SCENE(Image, nationIcon, honorStageIcon, battleSign);
  SCENE(Text, shieldCountdown, councilElectionCountdown);

  void eachFrame() override;

 private:
  void showPlayer();
  void showState();
};
COMPONENT(CtlNormal);

void CtlNormal::eachFrame() {
  const bool playing = i->phase == Phase::playing;
  UINormal->show(playing);
  if (!playing) return;
  buttonRow->show(u->popups->isNothingOpen() && !temp->isOn());  // not while the player is placing a building
  for (const auto& button : uiButtons) button->show(button->isUnlocked());
  bindContainer->show(i->d->db["playerInfo"]["isAuto"].b(false));
  showPlayer();
  showState();
}

void CtlNormal::showPlayer() {
  const auto& texts = *u->playerTexts;
  playerName->setText(engine::literal(texts.getPlayerName()));
  playerLv->set(texts.getCurrentLvPercent(), text("Lv", {texts.getCurrentLv()}));
  vipLv->set(i->vip->getVIPProcess(), texts.getVIPTitle());
  honorStageIcon->setSprite(texts.getCurrentHonorStageIcon());
  honorStageTitle->setText(texts.getCurrentHonorGroupTitle());
  gloryMedals->setText(texts.getGloryMedals());
  const auto nation = texts.getPlayerNation();
  nationIcon->setSprite(getSprite(nation));
  nationAbbr->setText(nation);
}

void CtlNormal::showState() {
  shieldCountdown->setText(u->playerTexts->getShieldCountdown());
  councilElectionCountdown->setText(u->councilTexts->getCouncilElectionCountdown());

  const bool battling = u->battleTexts->isMatchBattling();
  battleSign->setSprite(battling ? "battle" : "peace");
  notInBattle->show(!battling);
  matchBattle->show(battling);
  if (battling)
    matchBattle->set(u->battleTexts->getMatchBattlingProcess(),
                     u->battleTexts->getMatchBattlingCountdownText());
}

}  // namespace
}  // namespace game
