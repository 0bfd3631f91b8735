#include "rules/messages.h"

#include "data/typed_text.h"
#include "rules/reports.h"
#include "tests/play/played.h"
#include "ui/badges.h"
#include "ui/popups.h"
#include "ui/rows.h"
#include "ui/tabs.h"

namespace game {
namespace {

// The emperor's letters and reports.
class Letters : public Played {
 protected:
  void open(const char* page) {
    u()->open("messageUI");
    stage->step(12);
    stage->tap((std::string(page) + "Tab").c_str());
    stage->step(5);
  }
};

TEST_F(Letters, GiveTheirRewardsOnce) {
  playAs("emperor");
  open("mail");
  picture("letters");
  EXPECT_EQ(stage->find("messageList")->below().size(), 12u);
  const auto gems = db()["playerInfo"]["gem"].n();
  stage->tapRow("messageList", 4, "claimButton");  // the newest letters have none
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems + 10);
  i()->d->finishSaves();
  restartGame();
  heartbeat();
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems + 10);
  for (const auto& [none, letter] : i()->messages->getAllMessages().clone())
    i()->messages->claimRewards(letter["umid"].str());
  const auto all = db()["playerInfo"]["gem"].n();
  EXPECT_GT(all, gems + 50);
  for (const auto& [none, letter] : i()->messages->getAllMessages().clone()) {
    i()->messages->claimRewards(letter["umid"].str());
    i()->messages->deleteMessageByUMID(letter["umid"].str());
  }
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), all);
  EXPECT_EQ(i()->messages->getAllMessages().Count(), 0);
}

TEST_F(Letters, AskBeforeGoodsAreLostForWantOfRoom) {
  playAs("emperor");
  auto money = db()["playerInfo"]["money"];
  money["curPoints"].SetNumber(money["maxPoints"].n());
  const auto gems = db()["playerInfo"]["gem"].n();
  open("mail");
  stage->tapRow("messageList", 4, "claimButton");
  stage->step();
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems);
  EXPECT_NE(u()->popups->question().find("kept for another 47h"), std::string::npos);
  stage->tap("confirmYes");
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems + 10);
}

TEST_F(Letters, FollowThePlayerToAnotherMachine) {
  playAs("emperor");
  open("mail");
  // The letter can't be deleted before its gems are claimed.
  EXPECT_FALSE(stage->find("messageList")->below()[4]->find("deleteButton")->isOn());
  const auto gems = db()["playerInfo"]["gem"].n();
  stage->tapRow("messageList", 4, "claimButton");
  stage->step();
  stage->tapRow("messageList", 4, "deleteButton");  // too soon: the second tap of a double tap
  EXPECT_EQ(i()->messages->getAllMessages().Count(), 12);
  stage->step(16);
  stage->tapRow("messageList", 4, "deleteButton");
  i()->messages->deleteMessageByUMID(i()->messages->getAllMessages()[0]["umid"].str());
  EXPECT_EQ(i()->messages->getAllMessages().Count(), 10);
  i()->d->finishSaves();
  heartbeat();
  useMachine("another");
  playAs("emperor");
  EXPECT_EQ(i()->messages->getAllMessages().Count(), 10);
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems + 10);
}

// A letter that arrives with the last heartbeat before the player closes the game was perhaps never seen.
TEST_F(Letters, WaitUntilThePlayerHasSeenThem) {
  playAs("emperor");
  const auto write = [&](const char* umid) {
    server.send("emperor", XSONObject::obj({{"umid", umid}, {"msgType", "News"}, {"content", "For you"}}));
  };
  server.advance(60'000);  // the frames of a test run ahead of its server
  write("missed");
  heartbeat();
  i()->d->finishSaves();
  server.advance(72 * 3600'000);
  write("newer");
  restartGame();
  for (const char* umid : {"missed", "newer"})
    EXPECT_TRUE(i()->messages->getMessageByUMID(umid).exists()) << umid;
}

TEST_F(Letters, ABoxFromALetterIsInTheInventory) {
  playAs("emperor");
  for (const auto& [none, letter] : i()->messages->getAllMessages().clone())
    i()->messages->claimRewards(letter["umid"].str());
  open("mail");
  const auto letters = stage->find("messageList")->children();
  size_t row = 0;
  while (row < letters.size() && !letters[row]->find("checkButton")->isOn()) ++row;
  stage->tapRow("messageList", row, "checkButton");
  stage->step(5);
  EXPECT_TRUE(stage->find("inventoryUI/playerItemList")->isVisible());
  EXPECT_FALSE(stage->find("messageUI")->isOn());
}

TEST_F(Letters, OpenWhereThereIsNews) {
  playAs("emperor");
  auto& news = *u()->badges;
  const auto opened = [&](bool letter, bool attack, bool defence) {
    u()->popups->closeAll();
    news.newMsgReceieved = letter, news.newAttackReport = attack, news.newDefenseReport = defence;
    u()->open("messageUI");
    return stage->find("messageUI")->get<Tabs>()->page;
  };
  EXPECT_EQ(opened(false, true, false), "attack");
  EXPECT_EQ(opened(false, false, false), "attack");  // the page that was open last
  EXPECT_EQ(opened(true, false, true), "mail");
  EXPECT_EQ(opened(false, false, true), "defense");
  EXPECT_EQ(opened(true, true, true), "defense");
}

TEST_F(Letters, AReportWithoutTheDefendersArmyShowsNoLosses) {
  playAs("emperor");
  auto report = i()->reports->all(Reports::attacks)[0];
  for (const char* member : {"defenderUnits", "defenderBuffList"}) report.RemoveField(member);
  i()->reports->read(Reports::attacks, report["urid"].str());
  stage->step(10);
  for (const auto& unit : stage->find("reportUI/defenders")->below()) {
    EXPECT_EQ(unit->find("unitNr")->get<Text>()->text(), "0-" + getLightRedText("0"));
    EXPECT_EQ(unit->find("buffs")->get<Text>()->text(), "Attack + 0 %, health + 0 %");
  }
}

TEST_F(Letters, AReportTellsToWhichUnitAFoundScrollBelongs) {
  playAs("emperor");
  auto report = i()->reports->all(Reports::attacks)[0];
  report.SetField("lootScrolls", XSONObject::arr({"scroll20"}));
  report.SetField("lootItems", XSONObject::arr({"item1"}));
  i()->reports->read(Reports::attacks, report["urid"].str());
  stage->step(10);
  picture("found scroll");
  const auto& found = stage->find("lootList")->below();
  ASSERT_EQ(found.size(), 2u);
  EXPECT_EQ(found[0]->find("itemName")->get<Text>()->text(), "Archer's manual");
  EXPECT_EQ(found[0]->find("unitName")->get<Text>()->text(), "(" + getLightGreenText("Archer") + " Scroll)");
  EXPECT_EQ(found[1]->find("itemName")->get<Text>()->text(), "Parchment (Item)");
}

TEST_F(Letters, ReportsOfEveryKindAreReadAndDeleted) {
  playAs("emperor");
  for (const auto list : {Reports::attacks, Reports::defences})
    for (const auto& [none, report] : i()->reports->all(list).clone()) {
      open(list == Reports::attacks ? "attack" : "defense");
      i()->reports->read(list, report["urid"].str());
      stage->step(10);
      const auto name = report["mode"].str() + (list == Reports::attacks ? " attack" : " defence");
      picture("report of a " + name);
      EXPECT_GE(stage->find("reportUI/attackers")->below().size(), 6u) << name;
      EXPECT_EQ(stage->text("reportUI/attackerName"), report["attackerName"].str());
      if (report["mode"].str() == "campaign") {
        showLanguage("DE");
        stage->step(2);
        EXPECT_EQ(stage->text("reportUI/defenderName"), "Die Sonne über dem Hügel");
        showLanguage("EN");
        stage->step(2);
      }
      EXPECT_FALSE(list == Reports::attacks && stage->find("reportUI/broRevenge")->isOn()) << name;
      stage->tap("reportUI/BtnClose");
      EXPECT_TRUE(stage->find("messageUI")->isVisible());
    }
  open("attack");
  const auto count = i()->reports->all(Reports::attacks).Count();
  // The next report moves up at once. Of a double tap only the first tap deletes one; taps that follow more
  // slowly all count.
  for (const auto& [frames, deleted] : {std::pair{0, 1}, {0, 1}, {10, 2}, {10, 3}}) {
    stage->step(frames);
    stage->tapRow("attackPage/reportList", 1, "deleteButton");
    EXPECT_EQ(i()->reports->all(Reports::attacks).Count(), count - deleted);
  }
  stage->step(3);
  EXPECT_EQ(stage->find("attackPage/reportList")->below().size(), size_t(count - 3));
  i()->d->finishSaves();
  restartGame();
  EXPECT_EQ(i()->reports->all(Reports::attacks).Count(), count - 3);
}

TEST_F(Letters, OnlyRaidsAreAvenged) {
  playAs("emperor");
  const auto reports = newestFirst(i()->reports->all(Reports::defences));
  for (auto report : reports) {
    report.SetField("canRevenge", true);
    report.SetField("broRevengeRequested", false);
  }
  sidesMayDiffer = true;
  open("defense");
  for (size_t k = 0; k < reports.size(); ++k) {
    const auto mode = reports[k]["mode"].str();
    const bool isRaid = mode == "normal";
    const auto& row = stage->find("defensePage/reportList")->below()[k];
    EXPECT_EQ(row->find("revengeButton")->isOn(), isRaid) << mode;
    EXPECT_EQ(row->find("result")->get<Text>()->text() == getRedText("Revenge"), mode == "target");
    i()->reports->read(Reports::defences, reports[k]["urid"].str());
    stage->step(10);
    for (const char* button : {"reportUI/revengeButton", "reportUI/broRevenge"})
      EXPECT_EQ(stage->find(button)->isOn(), isRaid) << mode;
    stage->tap("reportUI/BtnClose");
  }
}

}  // namespace
}  // namespace game
