#include "ui/banners.h"

#include <gtest/gtest.h>

#include "engine/text.h"
#include "tests/rounds.h"
#include "tests/ui/hub.h"
#include "ui/marquee.h"
#include "ui/popups.h"
#include "ui/toasts.h"

namespace game {
namespace {

BSONObject message(const std::string& text) { return BSONObject::obj({{"Content", text}}); }

struct BannersTest : testing::Test {
  HubStage stage{"<layer><panel name='shopUI' hidden='true'/></layer>"};
  Popups& popups = stage.u->popups.make<Popups>();
  Toasts& toasts = stage.u->toasts.make<Toasts>();
  Banners& banners = stage.u->banners.make<Banners>();
};

TEST_F(BannersTest, TellNewsOnceAndBeforeChat) {
  banners.addChatPreview(message("hello"));
  banners.advance(2);
  for (const char* label : {"athensStart", "rts", "athensStart", "rts"})
    banners.addBroadcast(label, label, 1);
  std::string told;
  for (Rounds rounds; banners.broadcast(); ++rounds, banners.broadcastEnded()) {
    told += banners.broadcast()->msg + " ";
    EXPECT_EQ(banners.chatPreview(), nullptr);
    banners.advance(9);
  }
  EXPECT_EQ(told, "athensStart rts rts ");
  popups.open("shopUI");
  EXPECT_NE(banners.chatPreview(), nullptr);
  banners.advance(0.5);
  EXPECT_EQ(banners.chatPreview(), nullptr);
}

TEST_F(BannersTest, ChatNeverFallsFarBehind) {
  banners.addChatPreview(message("0"));
  banners.advance(0.1);
  for (int k = 1; k < 1000; ++k) banners.addChatPreview(message(std::to_string(k)));
  std::vector<std::string> shown;
  for (; const auto* preview = banners.chatPreview(); banners.advance(2.5))
    shown.push_back((*preview)["Content"].str());
  ASSERT_EQ(shown.size(), 50u);
  EXPECT_EQ(shown[0], "0");  // it was being read
  EXPECT_EQ(shown[1], "951");
}

TEST_F(BannersTest, AfterNewsOnlyTheLatestChatIsShown) {
  banners.addBroadcast("athensStart", "athensStart", 1);
  for (int k = 0; k < 1000; ++k) banners.addChatPreview(message(std::to_string(k)));
  banners.broadcastEnded();
  EXPECT_EQ((*banners.chatPreview())["Content"].str(), "950");
}

TEST(MarqueeTest, RunsItsPassesWhateverTheLengthOfTheText) {
  HubStage stage(
      "<layer><panel name='frame' component='Marquee' speed='300' width='100' height='20'>"
      "<text name='textContent' at='left' wrap='false'/></panel></layer>");
  const auto marquee = stage.find("frame")->get<Marquee>();
  marquee->run(std::string(60, 'w'), 2);
  const float width = marquee->textContent->wantedWidth();
  const double onePass = (100 + 5 + width + 100) / 300;
  ASSERT_GT(width, 300);
  stage.step(int(onePass * 30 * 2) - 3);
  EXPECT_FALSE(marquee->finished());
  stage.step(8);
  EXPECT_TRUE(marquee->finished());
  marquee->run("again", 0);
  EXPECT_TRUE(marquee->finished());
}

TEST(MarqueeTest, BringsTheBeginningFirst) {
  HubStage stage(
      "<layer><panel name='frame' component='Marquee' speed='300' width='100' height='20'>"
      "<text name='textContent' at='left' wrap='false'/></panel></layer>");
  const auto marquee = stage.find("frame")->get<Marquee>();
  const auto& line = marquee->textContent->object();
  marquee->run("Your city", 1);
  stage.step(5);
  EXPECT_LT(line.place().x, 100);
  EXPECT_GT(line.place().x, 0);
  marquee->run("مدينتك", 1);
  stage.step(5);
  const float end = line.place().x + line.size().x;
  EXPECT_LT(end, 100);
  EXPECT_GT(end, 0);
}

}  // namespace
}  // namespace game
