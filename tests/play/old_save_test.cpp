#include "rules/honor.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "rules/vip.h"
#include "running/repair.h"
#include "tests/play/played.h"

namespace game {
namespace {

class OldSave : public Played {};

TEST_F(OldSave, ComesUpToDateWhenItIsPlayed) {
  playAsGuest();
  until([&] { return i()->tasks->getDailyCountdown() > 0; });  // today's VIP point has been given
  db()["playerInfo"]["king"].SetField("sceptreWhite", 7);
  i()->sync->setKingData();
  heartbeat();
  EXPECT_EQ(onServer()["playerInfo"]["king"]["sceptreWhite"].n(), 7);
  for (const char* later : {"king", "vip", "rts", "dailyRewards"}) db()["playerInfo"].RemoveField(later);
  i()->d->syncLocalDB();
  // The first message from the server already needs members that are newer than the save.
  server.send(i()->d->username,
              XSONObject::obj({{"hide", true}, {"rewards", XSONObject::obj({{"vipPoints", 60}})}}));

  startGame();
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  untilPlaying();
  EXPECT_EQ(db()["playerInfo"]["king"]["policy"]["slotData"].Count(), 3);
  EXPECT_EQ(i()->vip->getVIPLevel(), 2);
  heartbeat();
  EXPECT_EQ(onServer()["playerInfo"]["king"]["sceptreWhite"].n(), 0);
  until([&] { return onServer()["playerInfo"]["vip"]["currentPoints"].n() == 61; });
  until([&] { return i()->honor->playerHonorRank().has_value(); });
}

// A rule fails in each frame, as it lacks some data. The next start loads what is missing, and keeps what the
// player has done meanwhile.
TEST_F(OldSave, IsRepairedWhenARuleFailsAgainAndAgain) {
  playAsGuest();
  const auto skill = db()["buff"].keyAt(0);
  const auto record = db()["buff"][skill].ToString();
  db()["buff"].RemoveField(skill);
  db()["playerInfo"]["gem"].SetNumber(777);
  for (int k = 0; k < 100 && !db()["playerInfo"].HasField(failingField); ++k) {
    stage->expectError("$.buff." + skill);
    stage->step();
  }
  i()->d->finishSaves();
  restartGame();
  EXPECT_EQ(db()["buff"][skill].ToString(), record);
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), 777);
  EXPECT_FALSE(db()["playerInfo"].HasField(failingField));
}

// A server once sent an impossible building, and the player's devices have stored it. The player can log in
// all the same.
TEST_F(OldSave, AnImpossibleBuildingDoesNotPreventTheLogIn) {
  playAsGuest();
  const auto highest = db()["Buildings"]["Bank"].Count();
  ASSERT_EQ(db()["buildings"]["3"]["type"].str(), "Bank");
  db()["buildings"]["3"].SetField("lv", 99);
  i()->d->syncLocalDB();
  i()->d->finishSaves();
  restartGame();
  EXPECT_EQ(db()["buildings"]["3"]["lv"].n(), highest);

  heartbeat();  // an answer under way would know more than this tree
  auto broken = db().clone();
  // Without a level a building is useless: it is removed, and another may take its place.
  broken["buildings"]["4"].RemoveField("lv");
  i()->r->answers.add("loginSucceeded", BSONObject::obj({{"request", "success"}, {"player", broken}}));
  stage->step(5);
  untilPlaying();
  EXPECT_FALSE(db()["buildings"].HasField("4"));
  EXPECT_EQ(db()["buildings"]["campNr"].n(), 0);
}

}  // namespace
}  // namespace game
