#include "engine/device.h"
#include "engine/slider.h"
#include "tests/play/played.h"
#include "ui/banners.h"

namespace game {
namespace {

class SettingsScreen : public Played {
 protected:
  void open(const char* tab) {
    playAsGuest();
    stage->step(2);
    stage->tap("BtnSettings/button");
    stage->step(8);
    stage->tap(tab);
  }
};

TEST_F(SettingsScreen, TheChosenLanguageHoldsFromTheNextStartOn) {
  open("languageTab");
  stage->tapRow("languages", 1);
  stage->tap("setBtn");
  untilToast("The game speaks your language from the next start on.");
  EXPECT_EQ(stage->text("languageTab"), "Language");
  EXPECT_TRUE(stage->find("languages")->below()[1]->find("inUse")->isOn());
  i()->d->finishSaves();

  startGame();
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  untilPlaying();
  stage->step(2);
  stage->tap("BtnSettings/button");
  stage->step(8);
  EXPECT_EQ(stage->text("languageTab"), "Sprache");
}

TEST_F(SettingsScreen, QualityIsKeptOnThisMachineAndThePasswordShowsWhileHeld) {
  engine::settings().set("QualityLevel", -1);  // not chosen
  open("otherTab");
  EXPECT_FALSE(engine::scene().find("workshopTab")->isVisible());
  EXPECT_EQ(stage->text("qualityTitle"), "Picture quality 5");
  for (const auto& [place, level] : {std::pair{0.0, 0}, {0.5, 3}, {0.51, 4}, {1.0, 6}}) {
    stage->find("slider")->get<Slider>()->moveTo(place);
    EXPECT_EQ(stage->text("qualityTitle"), "Picture quality " + std::to_string(level));
    EXPECT_EQ(engine::settings().number("QualityLevel"), level);
    EXPECT_EQ(engine::device().quality(), level);
  }
  const auto hidden = stage->text("yourPwd");
  EXPECT_EQ(hidden.find(i()->d->password), hidden.npos);
  stage->find("passwordButton")->fire("press");
  EXPECT_EQ(stage->text("yourPwd"), "Password : " + i()->d->password);
  stage->find("passwordButton")->fire("release");
  EXPECT_EQ(stage->text("yourPwd"), hidden);
}

TEST_F(SettingsScreen, FeedbackAndInvitationCodesReachTheServer) {
  open("feedbackTab");
  stage->tap("sendButton");
  untilToast("Please write something first.");
  stage->type("feedbackContent", "More \"camels\", please.");
  stage->tap("sendButton");
  untilToast("Thank you! We read every letter.");
  until([&] { return !i()->r->isQueued("feedback"); });
  const auto letters = engine::Files(folder.path / "world").read("feedback.txt").value_or("");
  EXPECT_NE(letters.find("More 'camels', please."), letters.npos) << letters;
  std::string longest;
  for (int k = 0; k < 1999; ++k) longest += k == 1000 ? "\n" : "驼";
  stage->type("feedbackContent", longest);
  stage->tap("sendButton");
  until([&] { return !i()->r->isAwaited("feedback"); });
  const auto all = engine::Files(folder.path / "world").read("feedback.txt").value_or("");
  EXPECT_NE(all.find("驼\\n驼"), all.npos) << all;
  stage->type("feedbackContent", longest + "驼驼");
  untilToast("That is too long. The end was cut off.");

  stage->tap("otherTab");
  stage->type("otherPage/invitationCode", "nobody");
  stage->tap("BtnSetInvitation");
  untilToast("This code is not known.");
  stage->type("otherPage/invitationCode", "settler");
  stage->tap("BtnSetInvitation");
  untilToast("Welcome! You and your friend both get a gift.");
  EXPECT_EQ(db()["interact"]["invitationCode"].str(), "settler");
}

// Other screens lead to an article, also while the settings are open.
TEST_F(SettingsScreen, HoldsTheGuideToRead) {
  open("guideTab");
  for (const auto language : languages) {
    showLanguage(language);
    for (const char* heading :
         {"council", "honor", "shield", "bro", "inventory", "playerLv", "buildings", "battles"}) {
      stage->find("guideUI")->call("openPage", "guide");
      stage->find("articles")->call("openPage", heading);
      u()->open("guideUI");
      stage->step(2);
      const auto article = std::string(language) + " article " + heading;
      picture(article);
      EXPECT_TRUE(stage->find(std::string(heading) + "Page")->isVisible());
    }
  }
  stage->tap("councilTab");
  stage->step();
  EXPECT_FALSE(stage->find("battlesPage")->isVisible());
  EXPECT_NE(stage->text("battles3Content2").find("\n"), std::string::npos);
}

TEST_F(SettingsScreen, TheWorkshopIsOpenToDevelopersOnly) {
  sidesMayDiffer = true;  // with `allowDebug` the client changes its tables of scrolls
  engine::settings().set("allowDebug", 1);
  open("workshopTab");
  stage->step(2);
  picture("workshop");
  stage->tapRow("workshopPage", 0);
  EXPECT_TRUE(u()->banners->broadcast());
  const auto gems = db()["playerInfo"]["gem"].n();
  stage->tapRow("workshopPage", 1);
  until([&] { return analytics->events.contains("MemoryEdited"); });
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems);
  stage->tapRow("workshopPage", 2);
  EXPECT_EQ(engine::device().quality(), 0);
}

TEST_F(SettingsScreen, DevelopersCanTryBattlesInTheWorkshop) {
  sidesMayDiffer = true;
  engine::settings().set("allowDebug", 1);
  open("workshopTab");
  stage->step(2);
  const auto press = [&](const char* action) {
    stage->find("workshopPage")->call(action);
    stage->step(3);
  };
  const auto reports = db()["battles"]["attackReports"];
  auto swordsmen = db()["units"]["heavyInfantry"]["own"];
  swordsmen.SetNumber(500);
  press("testSelfAttack");
  EXPECT_EQ(reports.Count(), 0);
  stage->type("targetUUID", "no \"player\\");
  press("testTargetAttack");
  untilToast(i()->lng->getLocalizedText("playerInShield"));
  for (const char* mode : {"normal", "arena", "broWar", "campaign"}) {
    stage->find("workshopPage")->call("finish", mode);
    stage->step(40);
  }
  EXPECT_EQ(reports.Count(), 4);
  EXPECT_LT(swordsmen.n(), 500);
  swordsmen.SetNumber(500);
  press("takeLosses");
  EXPECT_LT(swordsmen.n(), 500);

  auto gems = db()["playerInfo"]["gem"];
  gems.SetNumber(7);
  const auto bubble = stage->find("AnimGemBubble");
  for (int k = 0; k < 11; ++k) bubble->call("add1Gem");
  EXPECT_EQ(gems.n(), 50);
  for (int k = 0; k < 11; ++k) bubble->call("add1Gem");
  EXPECT_EQ(gems.n(), 61);
}

}  // namespace
}  // namespace game
