#include "running/prompts.h"

#include "engine/settings.h"
#include "rules/guide.h"
#include "rules/rewards.h"
#include "tests/rules/ruled.h"
#include "ui/popups.h"

namespace game {
namespace {

class Prompted : public Ruled {
 protected:
  // The services of a test: a network that answers as told, and a store that opens or not.
  struct Network : engine::Sharing {
    void share(std::string_view, std::string_view content,
               std::function<void(engine::Answer)> answer) override {
      posts.push_back(XSONObject::Parse(content));
      answer(result);
    }
    std::vector<XSONObject> posts;
    engine::Answer result = engine::Answer::done;
  };
  struct Store : engine::Browser {
    bool open(std::string_view) override { return false; }
    bool openStore(std::string_view) override { return opens; }
    bool opens = true;
  };

  Prompted() {
    u->popups.make<Popups>();
    engine::settings().set("disableShare", 0);
    i->prompts.make<Prompts>();
    i->phase = Phase::playing;
    swapServices();
  }
  ~Prompted() override { swapServices(); }
  void swapServices() {
    std::swap(engine::services().sharing, sharing_);
    std::swap(engine::services().browser, browser_);
  }
  static Network& network() { return static_cast<Network&>(*engine::services().sharing); }
  static Store& store() { return static_cast<Store&>(*engine::services().browser); }
  XSONObject settings() { return db()["gameSettings"]; }
  int64_t gems() { return info()["gem"].n(); }
  void finishNotice(const char* notice) { info()["notice"].SetField(notice + std::string("Finished"), true); }

 private:
  std::unique_ptr<engine::Sharing> sharing_ = std::make_unique<Network>();
  std::unique_ptr<engine::Browser> browser_ = std::make_unique<Store>();
};

TEST_F(Prompted, ANewVersionIsToldOnceToThoseWhoKnowTheGame) {
  const auto told = [&](const char* language, bool experienced) {
    i->lng->init(language);
    info()["notice"].SetField("n33bFinished", experienced);
    u->popups->closeInfo();
    i->prompts->checkUpgradeNotice();
    return !u->popups->info().empty();
  };
  EXPECT_FALSE(told("EN", false));
  EXPECT_FALSE(told("DE", true));
  EXPECT_TRUE(told("EN", true));
  EXPECT_FALSE(told("EN", true));
  i->r->settings.clientVersion = "1.1";
  EXPECT_TRUE(told("TW", true));
}

// An announcement is shown once, to the players for whom it is meant, but to no new player on the first day.
TEST_F(Prompted, AnAnnouncementIsShownOnceToThoseItIsFor) {
  const auto announce = [&](int version, const std::string& filters = "") {
    const auto until = std::to_string(i->d->serverTime);
    i->r->updateGlobalSettings(XSONObject::Parse(
        R"({"globalSettings":{"announcement":{"announcementMsgEN":"News","announcementValid":)" + until +
        R"(,"announcementVersion":)" + std::to_string(version) + filters + "}}}"));
    // The server need not repeat it in each answer.
    i->r->updateGlobalSettings(XSONObject::Parse(R"({"globalSettings":{"globalStatus":true}})"));
    u->popups->closeInfo();
    i->prompts->checkAnnouncement();
    return !u->popups->info().empty();
  };
  EXPECT_FALSE(announce(1));
  i->d->serverTime += 25 * 3600 * 1000;  // the first day is over, though the guide was never finished
  EXPECT_TRUE(announce(1));
  EXPECT_FALSE(announce(1));
  EXPECT_FALSE(announce(2, R"(,"clientLngs":[])"));
  EXPECT_FALSE(announce(2));  // an announcement that was skipped counts as read
  EXPECT_TRUE(announce(3, R"(,"clientLngs":["DE","EN"],"clientVersions":["1.0"])"));
}

TEST_F(Prompted, APostIsPaidWhenTheNetworkTookIt) {
  settings().SetField("shareContent", XSONObject::Parse(R"({"gem":7,"validUntil":1500000000000,
      "EN":{"contentType":"Image","imgUrl":"https://a.example/1.png","words":"x"}})"));
  EXPECT_FALSE(i->prompts->nextShareAvailable());
  finishNotice("n31");
  EXPECT_TRUE(i->prompts->nextShareAvailable());
  const auto before = gems(), points = info()["vip"]["currentPoints"].n();
  i->prompts->startShare("FB");
  EXPECT_EQ(gems(), before + 7);
  EXPECT_EQ(info()["vip"]["currentPoints"].n(), points + 1);
  EXPECT_FALSE(i->prompts->nextShareAvailable());  // not again today
  i->prompts->startShare("FB");
  i->prompts->startShare("Twitter");
  EXPECT_EQ(network().posts[0]["contentType"].str(), "Image");
  EXPECT_EQ(network().posts[1]["contentType"].str(), "Text");  // this network has had the picture already
  EXPECT_EQ(network().posts[2]["imgUrl"].str(), "https://a.example/1.png");

  const auto paid = gems();
  network().result = engine::Answer::failed;
  i->prompts->startShare("FB");
  EXPECT_EQ(gems(), paid);

  info().SetField("nextShareNotice", 0);
  settings()["shareContent"].RemoveField("EN");
  EXPECT_ANY_THROW(i->prompts->startShare("FB"));  // nothing to post: nothing begins
  EXPECT_EQ(info()["nextShareNotice"].n(), 0);
  EXPECT_FALSE(i->prompts->isSharing());
}

TEST_F(Prompted, AReviewIsRewardedOnceAfterAVisitToTheStore) {
  auto build = settings()["googlePlayRevControl"]["warcity"];
  i->r->settings.activeGoogleInternalID = "warcity";
  build.SetField("mode", 2);
  i->d->serverTime += 3600 * 1000;
  EXPECT_EQ(i->prompts->isReviewAllowed(), 0);
  finishNotice("n24");
  finishNotice("n33b");
  EXPECT_EQ(i->prompts->isReviewAllowed(), 2);
  for (int declined = 1; declined <= 4; ++declined) {
    i->prompts->declineToReview();
    EXPECT_EQ(i->prompts->isReviewAllowed(), 0);
    i->d->serverTime += 18 * 3600 * 1000;
    EXPECT_EQ(i->prompts->isReviewAllowed(), declined < 4 ? 2 : 0);
  }
  info().SetField("storeReviewDeclined", 3);

  const auto before = gems();
  store().opens = false;
  EXPECT_FALSE(i->prompts->openStoreForReview());
  i->prompts->returned();
  EXPECT_EQ(gems(), before);
  store().opens = true;
  EXPECT_TRUE(i->prompts->openStoreForReview());
  i->prompts->returned();
  i->prompts->returned();
  EXPECT_EQ(gems(), before + settings()["reviewGem"].n());
  EXPECT_EQ(i->rewards->onShow().size(), 10u);
  EXPECT_EQ(i->prompts->isReviewAllowed(), 0);
}

}  // namespace
}  // namespace game
