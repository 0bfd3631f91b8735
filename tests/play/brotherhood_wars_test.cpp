#include "data/durations.h"
#include "engine/button.h"
#include "rules/attack.h"
#include "rules/bro_war.h"
#include "rules/brotherhood.h"
#include "rules/opponents.h"
#include "rules/reports.h"
#include "tests/play/played.h"
#include "tests/server/test_client.h"
#include "ui/popups.h"
#include "ui/rows.h"
#include "ui/tabs.h"
#include "ui/wait.h"

namespace game {
namespace {

class BrotherhoodsAtWar : public Played {
 protected:
  void open(const char* page) {
    u()->open("broWarUI");
    stage->find("broWarUI")->get<Tabs>()->openPage(page);
    stage->step(8);
  }
  XSONObject own() const { return db()["brotherhood"]; }
};

// Each member has five battles in a war, and none in its last ten minutes.
TEST_F(BrotherhoodsAtWar, FightAWarToItsEnd) {
  playAs("emperor");
  open("war");
  picture("war-before");
  stage->tap("broWarUI/startWarButton");
  until([&] { return i()->broWar->isBrotherhoodInWar(); });
  stage->step(10);
  picture("war");
  const auto chances = i()->broWar->getChancesLeft();
  std::string enemy;
  EXPECT_EQ(chances, 5);
  for (int k = 0; k < 6; ++k) {
    u()->open("broWarUI");
    i()->opponents->findEnemy();
    until([&] { return !u()->wait->isWaiting(); });
    if (k == 5) break;
    ASSERT_EQ(i()->opponents->mode(), "broWar");
    enemy = i()->opponents->oppID();
    if (k == 0) {
      stage->step(10);
      picture("war-opponent");
      i()->opponents->getNextMatch();
      stage->step(2);
      const auto end = own()["warUntil"].n();
      own()["warUntil"].SetNumber(i()->d->serverTime + 10 * minuteMs);
      EXPECT_FALSE(i()->attack->attack());
      own()["warUntil"].SetNumber(end);
    }
    EXPECT_TRUE(i()->attack->attack()) << k;
    until([&] { return i()->attack->canBattle(); });
    pass(11);
    heartbeat();
    EXPECT_EQ(i()->broWar->getChancesLeft(), chances - k - 1);
  }
  EXPECT_TRUE(i()->opponents->oppID().empty());

  // The server may send more opponents at any time: the known ones stay, and so does the one on show.
  i()->opponents->challenge("broWar", enemy);
  const auto told =
      XSONObject::obj({{"validUntil", 1}, {"new", i()->opponents->opponent("broWar", enemy).clone()}});
  i()->r->answers.add("brotherhoodRandomMatchedCallback",
                      BSONObject::obj({{"request", "success"}, {"oppPlayers", told}}));
  stage->step(2);
  EXPECT_TRUE(i()->opponents->opponent("broWar", "new").exists());
  EXPECT_TRUE(i()->opponents->opponent("broWar", enemy).exists());
  EXPECT_EQ(i()->opponents->oppID(), enemy);
  stage->step(2);
  for (const char* button : {"attackButton", "matchButton"})  // the player has no battles left
    EXPECT_FALSE(stage->find(std::string("battleUI/") + button)->get<Button>()->usable()) << button;
  u()->popups->closeAll();

  const auto wars = i()->broWar->getAllBroWarReports().Count();
  const auto money = own()["money"].n();
  pass(25 * 3600);
  heartbeat();
  EXPECT_FALSE(i()->broWar->isBrotherhoodInWar());
  EXPECT_EQ(i()->broWar->getAllBroWarReports().Count(), wars + 1);
  EXPECT_GT(own()["money"].n(), money);
  open("history");
  picture("war-history");
}

// Only the player's first device that learns of a war's end shows the message, also after a time away.
TEST_F(BrotherhoodsAtWar, AMemberIsToldOnceHowAWarHasEnded) {
  const auto warMessage = [&] {
    std::string told;
    for (int k = 0; k < 900; ++k) {
      stage->step();
      if (const auto* line = u()->toasts->shown();
          line && line->text.find(" war against ") != line->text.npos)
        told = line->text;
    }
    return told;
  };
  playAs("emperor");
  EXPECT_EQ(warMessage(), "");  // earlier wars are not reported
  i()->broWar->startWar();
  until([&] { return i()->broWar->isBrotherhoodInWar(); });
  const auto enemy = own()["oppBro"]["brotherhoodName"].str();
  i()->d->finishSaves();
  stage.reset();
  server.advance(25 * hourMs);
  restartGame();
  heartbeat();
  const auto report = newestFirst(i()->broWar->getAllBroWarReports())[0];
  // Computer players fight, too, so each result is possible.
  const char* results[] = {"WarWon", "WarLost", "WarTied"};
  EXPECT_EQ(warMessage(), i()->lng->getLocalizedText(results[report["warResult"].n() - 1], {enemy}));
  i()->d->finishSaves();
  restartGame();
  heartbeat();
  EXPECT_EQ(warMessage(), "");
  useMachine("another");
  playAs("emperor");
  EXPECT_EQ(warMessage(), "");

  // A player who joins the other side only now has not fought, and isn't told.
  useMachine("newcomer");
  playAsGuest();
  i()->brotherhood->brotherhoodGetList();
  until([&] { return i()->brotherhood->joinList().exists(); });
  for (const auto& [none, found] : i()->brotherhood->joinList())
    if (found["brotherhoodName"].str() == enemy) i()->brotherhood->applyBrotherhood(found["ubid"].str());
  until([&] { return !i()->r->isAwaited("applyBrotherhood"); });
  pass(10);
  heartbeat();
  EXPECT_GT(i()->broWar->getAllBroWarReports().Count(), 0);
  EXPECT_EQ(warMessage(), "");
}

// A player who joins the enemy during the war is seen at once. An attack takes soldiers from the defender,
// but no goods.
TEST_F(BrotherhoodsAtWar, FightAWarAgainstPeople) {
  playAsGuest();
  TestClient ada(server), bob(server), cid(server);
  const auto foundBrotherhood = [](TestClient& who, const char* name, const char* brotherhood) {
    auto units = who.enroll(name, "secret1")["player"]["units"];
    units["heavyInfantry"].SetField("own", 300);
    who.ask("TrainUnits", XSONObject::obj({{"units", units}}));
    const auto badge = XSONObject::obj({{"brotherhoodName", brotherhood},
                                        {"brotherhoodIcon", "bro2"},
                                        {"brotherhoodNation", "US"},
                                        {"brotherhoodDesc", "We fight at noon"}});
    return who.ask("BrotherhoodRegister", badge)["brotherhoodData"]["ubid"].str();
  };
  const auto accept = [](TestClient& president, const std::string& uuid) {
    president.ask("BrotherhoodOperation", XSONObject::obj({{"mode", "accept"}, {"applicantID", uuid}}));
  };
  const auto owls = foundBrotherhood(ada, "Ada", "Owls"), hawks = foundBrotherhood(bob, "Bob", "Hawks");
  i()->brotherhood->applyBrotherhood(owls);
  until([&] { return !i()->r->isAwaited("applyBrotherhood"); });
  accept(ada, i()->d->uuid);
  ada.ask("BrotherhoodRandomMatch");
  heartbeat();
  ASSERT_EQ(own()["oppBro"]["brotherhoodName"].str(), "Hawks");

  cid.enroll("Cid", "secret1");
  cid.ask("BrotherhoodApply", XSONObject::obj({{"ubid", hawks}}));
  accept(bob, cid.uuid);
  heartbeat();
  EXPECT_TRUE(own()["oppBro"]["members"].HasField(cid.uuid));

  const auto battle = bob.ask("Battle", XSONObject::obj({{"mode", "broWar"},
                                                         {"defenderID", i()->d->uuid},
                                                         {"moneyReduce", 100},
                                                         {"materialReduce", 100}}))["battleFinale"];
  EXPECT_GT(battle["oppLootMoney"].n(), 0);
  heartbeat();
  ASSERT_EQ(i()->reports->all(Reports::defences).Count(), 1);
  expectAgreement();  // another device must show the same
}

TEST_F(BrotherhoodsAtWar, ARefusedSearchForAnEnemyCanBeRepeated) {
  playAs("captain");
  sidesMayDiffer = true;  // only the server knows that the captain is no president
  open("war");
  heartbeat();             // the last heartbeat with the true rank for half a minute
  const auto lead = [&] {  // the client takes the player for the president until the next heartbeat
    i()->brotherhood->member(i()->d->uuid).SetField("president", 1);
    stage->step();
  };
  lead();
  stage->tap("broWarUI/startWarButton");
  untilToast("You no longer have the rank for this. Nothing has changed.");
  EXPECT_FALSE(i()->broWar->isMatching());
  lead();
  EXPECT_TRUE(stage->find("broWarUI/startWarButton")->get<Button>()->usable());
}

}  // namespace
}  // namespace game
