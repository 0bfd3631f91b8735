#include "data/numbers.h"
#include "engine/image.h"
#include "rules/resources.h"
#include "tests/play/played.h"
#include "ui/sound.h"

namespace game {
namespace {

class Hud : public Played {};

TEST_F(Hud, ShowsWhoThePlayerIsAndWhatHeHas) {
  playAsGuest();
  stage->step(2);
  EXPECT_EQ(stage->text("playerName"), i()->d->username);
  EXPECT_EQ(stage->text("playerLv"), "Lv. 0");
  EXPECT_EQ(stage->text("gem/number"), "500");

  const auto money = db()["playerInfo"]["money"]["curPoints"].n();
  i()->resources->incMoney(10'000);
  stage->step();
  EXPECT_NE(stage->text("money/number"), getNumberText(money + 10'000));  // it rolls
  stage->step(60);
  EXPECT_EQ(stage->text("money/number"), getNumberText(db()["playerInfo"]["money"]["curPoints"].n()));

  db()["playerInfo"]["prestige"].SetNumber(450);
  auto battles = db()["battles"];
  battles.SetField("matchBattlingUntil", i()->d->serverTime + 7'500);
  battles.SetField("matchBattling", true);
  stage->step();
  EXPECT_EQ(stage->text("playerLv"), "Lv. 1");
  EXPECT_FLOAT_EQ(stage->find("lvProcess")->get<engine::Image>()->fill(), 0.5f);
  EXPECT_FALSE(stage->find("notInBattle")->isVisible());
  EXPECT_NEAR(stage->find("matchBattleProcess")->get<engine::Image>()->fill(), 0.25, 0.02);
}

TEST_F(Hud, OpensWhatExists) {
  playAsGuest();
  stage->step();
  stage->tap("BtnSettings/button");
  EXPECT_TRUE(stage->find("guideUI")->isVisible());
  EXPECT_FALSE(stage->find("uiButtons")->isVisible());
  stage->tap("languageTab");
  EXPECT_TRUE(stage->find("languagePage")->isVisible());
  EXPECT_FALSE(stage->find("otherPage")->isVisible());
  u()->close();
  stage->step();
  EXPECT_TRUE(stage->find("uiButtons")->isVisible());
  stage->tap("BtnSwitchAccount");
  EXPECT_TRUE(stage->find("switchLoginUI")->isVisible());
  stage->tap("switchLoginUI/closeButton");
  stage->tap("bindContainer");
  EXPECT_TRUE(stage->find("registerUI")->isVisible());
}

TEST_F(Hud, SoundStaysOffUntilThePlayerWantsIt) {
  playAsGuest();
  stage->step();
  u()->open("guideUI");
  stage->step();
  stage->tap("BtnMute");
  EXPECT_TRUE(u()->sound->isMuted());
  startGame();
  EXPECT_TRUE(u()->sound->isMuted());
  u()->sound->switchMute();
  EXPECT_FALSE(u()->sound->isMuted());
  startGame();
  EXPECT_FALSE(u()->sound->isMuted());
}

}  // namespace
}  // namespace game
