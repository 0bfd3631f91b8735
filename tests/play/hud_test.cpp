#include "data/lng_manager.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "rules/resources.h"
#include "tests/play/played.h"
#include "ui/sound.h"

namespace game {
namespace {

class Hud : public Played {};

TEST_F(Hud, ShowsThePlayerAndTheirResources) {
  playAsGuest();
  stage->step(2);
  EXPECT_EQ(stage->text("playerName"), i()->d->username);
  EXPECT_EQ(stage->text("playerLv/words"), "Lv. 0");
  EXPECT_EQ(stage->text("gem/number"), "500");

  const auto money = db()["playerInfo"]["money"]["curPoints"].n();
  i()->resources->incMoney(10'000);
  stage->step();
  // The shown number runs up to the new one.
  EXPECT_NE(stage->text("money/number"), getNumberText(money + 10'000));
  stage->step(60);
  EXPECT_EQ(stage->text("money/number"), getNumberText(db()["playerInfo"]["money"]["curPoints"].n()));

  untilAnswered();  // an answer would reset the honour set below
  db()["playerInfo"]["prestige"].SetNumber(450);
  auto battles = db()["battles"];
  battles.SetField("matchBattlingUntil", i()->d->serverTime + 7'500);
  battles.SetField("matchBattling", true);
  battles.SetField("gloryMedals", 1250);
  stage->step();
  EXPECT_EQ(stage->find("honorStageIcon")->get<engine::Image>()->sprite().name(), "Honor7");
  EXPECT_EQ(stage->text("honorStageTitle"), "Sergeant");
  EXPECT_EQ(stage->text("playerLv/words"), "Lv. 1");
  EXPECT_FLOAT_EQ(stage->find("playerLv/filled")->get<engine::Image>()->fill(), 0.5f);
  EXPECT_FALSE(stage->find("notInBattle")->isVisible());
  EXPECT_NEAR(stage->find("matchBattle/filled")->get<engine::Image>()->fill(), 0.25, 0.02);
}

TEST_F(Hud, OffersToRegisterOnlyToGuests) {
  playAsGuest();
  stage->step(2);
  const auto offer = engine::scene().find("bindContainer");
  EXPECT_TRUE(offer->isVisible());
  sidesMayDiffer = true;
  db()["playerInfo"].RemoveField("isAuto");  // a server may mark only its guests
  stage->step();
  EXPECT_FALSE(offer->isVisible());
  u()->open("guideUI");
  stage->step();
  EXPECT_FALSE(stage->find("bindButton")->get<engine::Button>()->usable());
}

// Words as long as translators will need them, beside the largest numbers.
TEST_F(Hud, HasRoomForLongWords) {
  playAs("emperor");
  struct Words {
    const char *language, *noBattle, *group, *settings;
  };
  for (const auto& words :
       {Words{"DE", "Kein Kampf", "Kriegsherr", "Einstellungen"}, Words{"CN", "和平中", "战争领主", "设置"},
        Words{"AR", "في سلام", "أمير الحرب", "الإعدادات"}}) {
    i()->lng->updateLanguageTable(words.language, BSONObject::obj({{"NoBattle", words.noBattle},
                                                                   {"HonorGroup10", words.group},
                                                                   {"Setting", words.settings}}));
    i()->lng->changeLanguage(words.language);
    stage->find("UINormal")->hide();  // fixed texts are looked up again when they appear
    stage->step(2);
    u()->toast(i()->lng->getLocalizedText("RelocateCant"), Tone::bad);
    stage->step(10);
    picture(std::string("hud") + words.language);
    const auto edge = [&](const char* name, float side) {
      const auto object = stage->find(name);
      return object->position().x + side * object->size().x / 2;
    };
    EXPECT_LT(edge("player", 1), edge("state", -1)) << words.language;
    EXPECT_LT(edge("BtnSettings", 1), 480) << words.language;
  }
}

TEST_F(Hud, ButtonsOpenTheirScreens) {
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
  stage->tap("BtnSettings/title");
  EXPECT_TRUE(stage->find("guideUI")->isVisible());
  u()->close();
  stage->step();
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

TEST_F(Hud, MusicOfTheServerIsAskedForOnce) {
  playAsGuest();
  sidesMayDiffer = true;
  db()["gameSettings"].SetField("musicList", BSONObject::arr({"city", "../song", "song"}));
  EXPECT_FALSE(u()->sound->received("songmp3", "bytes"));
  const int failures = i()->r->failedTimes;  // a busy machine may have had some
  u()->sound->checkMusicList();
  EXPECT_TRUE(i()->r->isQueued("getFile"));
  until([&] { return !i()->r->isQueued("getFile"); });  // the server lacks this file
  EXPECT_EQ(i()->r->failedTimes, failures);
  u()->sound->checkMusicList();
  EXPECT_FALSE(i()->r->isQueued("getFile"));
  EXPECT_TRUE(u()->sound->received("songmp3", "bytes"));
  EXPECT_TRUE(engine::files().exists("songmp3.bytes"));
  EXPECT_FALSE(u()->sound->received("../songmp3", "bytes"));

  // Music that arrives is played in the same run; this file is none, which the log says.
  engine::log().setFile((folder.path / "log").string());
  u()->sound->checkMusicList();
  until([&] {
    const auto told = engine::Files(folder.path).read("log").value_or("");
    return told.find("songmp3.bytes cannot be read") != told.npos;
  });
  engine::log().setFile("");
}

}  // namespace
}  // namespace game
