#include "running/prompts.h"

#include "data/debug_log.h"
#include "engine/button.h"
#include "tests/play/played.h"
#include "ui/popups.h"

namespace game {
namespace {

// With a store that opens, and a social network that takes every post.
class Favours : public Played {
 protected:
  struct Store : engine::Browser {
    bool open(std::string_view) override { return false; }
    bool openStore(std::string_view) override { return true; }
  };
  struct Network : engine::Sharing {
    void share(std::string_view, std::string_view, std::function<void(engine::Answer)> answer) override {
      answer(engine::Answer::done);
    }
  };
  Favours() { swapServices(); }
  ~Favours() override {
    stage.reset();
    swapServices();
  }
  void swapServices() {
    std::swap(engine::services().browser, browser_);
    std::swap(engine::services().sharing, sharing_);
  }
  void ask(int mode) {
    db()["gameSettings"]["googlePlayRevControl"]["warcity"].SetField("mode", mode);
    db()["playerInfo"].SetField("storeReviewNextNotice", 0);
    stage->tap("BtnRank/button");
    stage->step(40);
    picture("review" + std::to_string(mode));
  }
  bool isOn(const char* name) { return stage->find(name)->isVisible(); }
  int64_t gems() { return db()["playerInfo"]["gem"].n(); }

 private:
  std::unique_ptr<engine::Browser> browser_ = std::make_unique<Store>();
  std::unique_ptr<engine::Sharing> sharing_ = std::make_unique<Network>();
};

TEST_F(Favours, AReviewIsAskedForInThreeWays) {
  playAs("captain");
  sidesMayDiffer = true;
  const auto settings = db()["gameSettings"].clone();
  for (const char* reward : {"reviewGem", "reviewSceptreWhite"})  // only the third way names it
    db()["gameSettings"].RemoveField(reward);
  ask(1);
  db().SetField("gameSettings", settings);
  EXPECT_FALSE(u()->popups->isOpen());  // the question for a review comes first
  EXPECT_FALSE(isOn("phase2Stars"));
  stage->tap("reviewYes");
  stage->step();
  EXPECT_EQ(stage->text("infoLable"), i()->lng->getLocalizedText("NormalReview2"));
  i()->prompts->declineToReview();
  stage->find("reviewStartUI")->hide();
  ask(2);
  EXPECT_TRUE(isOn("phase2Stars"));
  stage->find("reviewStartUI")->hide();
  ask(3);
  const auto before = gems();
  stage->tap("reviewYes");
  engine::scene().tellFocus(true);  // back from the store
  engine::scene().tellFocus(true);
  stage->step(20);
  picture("reviewed");
  EXPECT_EQ(gems(), before + db()["gameSettings"]["reviewGem"].n());
  stage->tap("rewardUI/okTitle");
  stage->step(3);
  ask(3);
  EXPECT_TRUE(u()->popups->isOpen());  // there was a review: now the button opens its screen

  u()->close();
  stage->step(12);
  db()["gameSettings"].RemoveField("googlePlayRevControl");  // a server may ask for no reviews
  stage->tap("BtnRank/button");
  EXPECT_TRUE(isOn("rankUI"));
}

TEST_F(Favours, DevelopersCanTrySharing) {
  playAs("captain");
  db()["gameSettings"].SetField("shareContent",
                                XSONObject::Parse(R"({"gem":7,"validUntil":1,"EN":{"contentType":"Text"}})"));
  sidesMayDiffer = true;
  const auto test = [&](bool isDeveloper) {
    xDebug::allowDebug = true;
    u()->open("guideUI");
    stage->step();
    stage->tap("workshopTab");
    xDebug::allowDebug = isDeveloper;
    stage->tap("BtnShareTest");
    xDebug::allowDebug = false;
    u()->close();
    return isOn("shareStartUI");
  };
  EXPECT_FALSE(test(false));
  EXPECT_TRUE(test(true));
  stage->step(10);
  picture("share");
  const auto before = gems();
  stage->tap("shareTwitter");
  stage->step(10);
  EXPECT_EQ(gems(), before + 7);
  EXPECT_FALSE(isOn("ProtraitMask"));
}

// The first time, the battle button asks for some translations before it opens its screen.
TEST_F(Favours, SomeTextsAreTranslatedOnTheWayIntoBattle) {
  playAs("emperor");
  i()->lng->changeLanguage("DE");
  db()["playerInfo"]["notice"].SetField("n31Finished", true);
  db()["playerInfo"].SetField("translationHelped", false);
  const auto before = gems();
  i()->r->answers.add("getTranslationListSucceeded",
                      BSONObject::obj({{"request", "success"}, {"keyList", BSONObject::arr()}}));
  until([&] { return isOn("battleEntranceUI"); });  // with nothing to translate the screen opens at once
  u()->close("battleEntranceUI");
  stage->step(2);

  stage->tap("BtnBattle/button");
  until([&] { return isOn("translationUI"); });
  stage->step(12);
  picture("translation");
  EXPECT_FALSE(stage->find("nextButton")->get<engine::Button>()->usable());  // without a translation
  for (int left = 5; left > 0; --left) {
    EXPECT_EQ(i()->prompts->translationList().size(), size_t(left));
    stage->type("translationInput", "Wort");
    stage->tap("nextButton");
    stage->step();
  }
  stage->step(16);
  picture("translated");
  stage->tap("rewardButton");
  stage->step();
  EXPECT_EQ(gems(), before + 20);
  i()->prompts->getTranslationReward();
  EXPECT_EQ(gems(), before + 20);
  stage->tap("BtnBattle/button");
  stage->step(2);
  EXPECT_TRUE(isOn("battleEntranceUI"));
}

}  // namespace
}  // namespace game
