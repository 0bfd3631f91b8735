#include "engine/camera.h"
#include "engine/image.h"
#include "engine/scroll.h"
#include "net/active_x.h"
#include "rules/gem_offers.h"
#include "rules/rewards.h"
#include "tests/play/played.h"
#include "ui/banners.h"
#include "ui/popups.h"
#include "ui/toasts.h"
#include "ui/wait.h"

namespace game {
namespace {

class Overlays : public Played {};

TEST_F(Overlays, PlayersReadNewsChatAndShortMessages) {
  playAsGuest();
  // The message about today's VIP point is gone.
  until([&] { return i()->a->isConnected && !u()->toasts->shown(); });
  const auto isOn = [&](const char* name) { return stage->find(name)->isVisible(); };
  EXPECT_FALSE(isOn("waitUI"));

  u()->toast("Your new units are ready!", Tone::good);
  u()->toast("There is no room for it here.", Tone::bad);
  for (const auto* line : {"Gold 1,200", "Material 800"}) u()->toasts->pushFast(line);
  u()->banners->addBroadcast("The capital of Greece opens its gates in one minute.", "greeceStart", 1);
  i()->a->post(Chat::world, "Who <color=#ff0000>joins</color> us?");
  stage->step(10);
  EXPECT_EQ(stage->text("toasterText"), "Your new units are ready!");
  EXPECT_TRUE(isOn("bcToaster"));
  EXPECT_FALSE(isOn("chatToaster"));

  stage->step(50);
  EXPECT_EQ(stage->text("toasterText"), "There is no room for it here.");
  stage->step(10);
  until([&] { return isOn("chatToaster"); });
  stage->step(10);
  EXPECT_FALSE(isOn("toaster"));
  EXPECT_FALSE(isOn("bcToaster"));
  EXPECT_EQ(stage->text("chatToaster/player"), i()->d->username);

  u()->popups->popInfo("Your city has a new wall.");
  stage->step();
  EXPECT_EQ(stage->text("infomation"), "Your city has a new wall.");
  stage->tap("okTitle");
  stage->step();
  EXPECT_FALSE(isOn("infoPopup"));

  u()->wait->begin();
  stage->step(30);
  EXPECT_NE(stage->text("notice"), "");
}

// Between the two taps of a double tap an answer may change the screen: the second tap would pay for the next
// opponent, too.
TEST_F(Overlays, ASecondTapIsIgnoredWhenAnAnswerHasChangedTheScreen) {
  playAsGuest();
  u()->open("guideUI");
  stage->step(12);
  const auto tap = [&] {
    stage->tap("guideUI/BtnMute");
    stage->step();
    return stage->find("guideUI/BtnMute/icon")->get<engine::Image>()->sprite().name();
  };
  const auto before = tap();
  EXPECT_NE(tap(), before);
  u()->wait->begin();
  stage->step();
  u()->wait->stop();
  stage->step();
  EXPECT_NE(tap(), before);
  stage->step(10);
  EXPECT_EQ(tap(), before);
}

// The next window may look the same, and appears under the finger.
TEST_F(Overlays, ADoubleTapAnswersOneWindowAtATime) {
  playAsGuest();
  const auto tapTwice = [&](const char* button) {
    stage->step(16);
    const auto at = engine::placeOnScreen(*stage->find(button))->middle;
    for (int tap = 0; tap < 2; ++tap) stage->tapAt(at), stage->step(2);
  };
  for (const char* words : {"Your wall is new.", "Your gate is new."}) u()->popups->popInfo(words);
  tapTwice("okTitle");
  EXPECT_EQ(u()->popups->info(), "Your gate is new.");
  u()->popups->closeInfo();

  u()->ask("Leave your wall?", u(), [this] { u()->ask("Leave your gate?", u(), [] {}); });
  tapTwice("confirmYes");
  EXPECT_EQ(u()->popups->question(), "Leave your gate?");
  u()->popups->answer(false);

  const auto offer = [](const char* text, std::function<void()> grant) {
    return GemOffer{
        .event = "test", .text = text, .price = 1, .isWanted = [] { return true; }, .grant = grant};
  };
  i()->gemOffers->offer(offer("A wall?", [&, this] { i()->gemOffers->offer(offer("A gate?", [] {})); }));
  tapTwice("buttonUseGem");
  ASSERT_TRUE(i()->gemOffers->shown());
  EXPECT_EQ(i()->gemOffers->shown()->text, "A gate?");
  i()->gemOffers->close();

  for (const int64_t gems : {5, 6}) i()->rewards->claimRewards({{RewardKind::gem, gems, "gem"}});
  tapTwice("okTitle");
  ASSERT_EQ(i()->rewards->onShow().size(), 1u);
  EXPECT_EQ(i()->rewards->onShow()[0].count, 6);
}

TEST_F(Overlays, HelpRunsWhileItsScreenIsOpenAndCanBeSwitchedOff) {
  playAsGuest();
  const auto help = [&](const char* label) { u()->banners->addHelpMessage(label, label, 1); };
  const auto isOn = [&] {
    stage->step(2);
    return stage->find("helpToaster")->isVisible();
  };
  u()->open("guideUI");
  help("first");
  help("second");
  EXPECT_TRUE(isOn());
  u()->close();
  EXPECT_FALSE(isOn());

  u()->open("guideUI");
  help("first");
  help("second");
  EXPECT_TRUE(isOn());
  stage->tap("BtnDisableHelp");
  EXPECT_EQ(u()->banners->help()->label, "second");
  stage->stepUntil([&] { return !isOn(); }, 60);
  help("first");
  EXPECT_FALSE(isOn());
}

// The highest screen leaves room for a message below it. Of many lines about rewards the newest are visible.
TEST_F(Overlays, MessagesCoverNeitherTitleNorTabs) {
  playAs("captain");
  u()->open("barrackTrainUI");
  u()->toast("Your new units are ready!", Tone::good);
  for (int k = 1; k <= 20; ++k) u()->toasts->pushFast("Gold " + std::to_string(k));
  stage->step(12);
  const auto last = stage->find("trainUI/BtnDoTrain"), message = stage->find("toasterText");
  EXPECT_LT(message->position().y + message->size().y / 2, last->position().y - last->size().y / 2);
  const auto lines = stage->find("fastToastUI")->children();
  ASSERT_EQ(lines.size(), 16u);
  EXPECT_EQ(lines.back()->get<Text>()->text(), "Gold 20");
}

// Short messages, news and help may be on show at once: each can be read, and none moves another.
TEST_F(Overlays, EachKindOfMessageHasItsRow) {
  playAs("captain");
  const auto middle = [&](const char* name) { return engine::placeOnScreen(*stage->find(name))->middle.y; };
  const auto half = [&](const char* name) { return stage->find(name)->size().y / 2; };
  u()->banners->addBroadcast("The capital of Greece opens its gates in one minute.", "greeceStart", 3);
  for (const char* screen : {"", "barrackTrainUI"}) {
    if (*screen) u()->open(screen);
    if (*screen) u()->banners->addHelpMessage("Soldiers take time sand.", "soldiers", 2);
    stage->step(3);
    const float news = middle("bcToaster");
    u()->toast("There is no room for it here.", Tone::bad);
    stage->step(12);
    EXPECT_EQ(middle("bcToaster"), news);
    EXPECT_GE(std::abs(middle("toaster") - news), half("toaster") + half("bcToaster"));
    picture(std::string("messages over ") + (*screen ? screen : "the city"));
  }
  EXPECT_GE(middle("bcToaster") - middle("helpToaster"), half("bcToaster") + half("helpToaster"));

  // The chat has a row, too: while a screen is open it runs below that, and covers nothing.
  until([&] { return !u()->banners->broadcast() && !u()->toasts->shown(); }, 120);
  const auto talk = BSONObject::obj({{"SenderNation", "DE"},
                                     {"SenderName", "Mei"},
                                     {"Content", std::string(50, 'w') + " " + std::string(49, 'w')}});
  u()->banners->addChatPreview(talk);
  stage->step(12);
  EXPECT_TRUE(stage->find("chatLine")->isVisible());
  EXPECT_FALSE(stage->find("chatToaster")->isVisible());
  EXPECT_LE(half("chatLine"), 18);  // there is no more room below the highest screens
  picture("the chat below a screen");
  u()->toast("Your new units are ready!", Tone::good);  // there is no room for both
  stage->step(12);
  EXPECT_FALSE(stage->find("chatLine")->isVisible());
  until([&] { return !u()->toasts->shown(); });
  stage->step();
  EXPECT_TRUE(stage->find("chatLine")->isVisible());

  u()->close();
  i()->rewards->claimRewards({{RewardKind::gem, 5, "gem"}});
  stage->step(12);
  EXPECT_LT(middle("toaster") + half("toaster"), middle("rewardUI/okTitle"));
  picture("a message over rewards");
}

// A long announcement can be scrolled and closed, and the next one begins at its first line.
TEST_F(Overlays, ALongAnnouncementScrolls) {
  playAsGuest();
  std::string words;
  for (int k = 1; k <= 40; ++k) words += "Line " + std::to_string(k) + " of what is new.\n";
  for (const auto& text : {words, words + "The end.", std::string("Thank you.")}) u()->popups->popInfo(text);
  const auto view = [&] { return stage->find("infoView"); };
  stage->step(10);
  picture("announcement");
  stage->drag("infoView", 0, 300);
  EXPECT_LT(view()->get<engine::Scroll>()->scrollY(), 1);
  stage->tap("infoPopup/okTitle");
  stage->step(10);
  EXPECT_TRUE(stage->text("infomation").ends_with("The end."));
  EXPECT_EQ(view()->get<engine::Scroll>()->scrollY(), 1);
  stage->tap("infoPopup/okTitle");
  stage->step(10);
  EXPECT_LT(view()->size().y, 30);
  picture("short announcement");
  stage->tap("infoPopup/okTitle");
  stage->step(10);
  EXPECT_FALSE(stage->find("infoPopup")->isVisible());
}

// Closing one panel leaves the others open; a tap beside a panel does nothing.
TEST_F(Overlays, PanelsLieOverScreensAndAQuestionOverBoth) {
  playAs("captain");
  const auto isOn = [&](const char* name) { return stage->find(name)->isVisible(); };
  stage->tap("BtnSettings/button");
  u()->openOver("barrackTrainUI");
  stage->step(8);
  stage->tapAt({20, 20});
  stage->tapAt({940, 20});
  EXPECT_TRUE(isOn("barrackTrainUI"));
  stage->tap("BtnClose");
  stage->step();
  EXPECT_FALSE(isOn("barrackTrainUI"));

  int answers = 0;
  for (const char* button : {"confirmNo", "confirmYes"}) {
    u()->ask("Leave the brotherhood?", u(), [&] { ++answers; });
    stage->step(8);
    picture("question");
    stage->tap(button);
    stage->step();
    EXPECT_FALSE(isOn("confirmUI"));
  }
  EXPECT_EQ(answers, 1);
  stage->tap("languageTab");  // of the settings, which are still open
}

}  // namespace
}  // namespace game
