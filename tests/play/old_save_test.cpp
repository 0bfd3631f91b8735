#include "rules/honor.h"
#include "rules/sync.h"
#include "rules/vip.h"
#include "tests/play/played.h"

namespace game {
namespace {

class OldSave : public Played {};

TEST_F(OldSave, ComesUpToDateWhenItIsPlayed) {
  playAsGuest();
  db()["playerInfo"]["king"].SetField("sceptreWhite", 7);
  i()->sync->setKingData();
  heartbeat();
  EXPECT_EQ(onServer()["playerInfo"]["king"]["sceptreWhite"].n(), 7);
  for (const char* later : {"king", "vip", "rts", "dailyRewards"}) db()["playerInfo"].RemoveField(later);
  i()->d->syncLocalDB();
  // The first thing that the server tells it already works with what is newer than the save.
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

}  // namespace
}  // namespace game
