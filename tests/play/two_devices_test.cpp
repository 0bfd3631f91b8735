#include "rules/brotherhood.h"
#include "rules/chat.h"
#include "rules/resources.h"
#include "tests/play/played.h"
#include "tests/server/test_client.h"
#include "ui/popups.h"
#include "ui/wait.h"

namespace game {
namespace {

// A player with a phone and a tablet, a bad line, and a server that is restarted now and then.
class TwoDevices : public Played {
 protected:
  // The game on the other one has been killed, or still shows what he did there.
  void takeUp(const char* device) {
    if (stage) i()->d->finishSaves();
    useMachine(device);
    startGame();
    i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    if (i()->startup->panel() == Startup::Panel::welcome) i()->accounts->login("captain", "secret");
    untilPlaying();
    untilSettled();
  }
  void untilSettled() {
    until([&] { return i()->sync->isAnswered() && !i()->r->isPaying() && !i()->r->isSharing(); });
    heartbeat();
  }

  int64_t soldiers() const { return db()["units"]["heavyInfantry"]["own"].n(); }
  void train(int count) {
    u()->open("barrackTrainUI");
    stage->step(12);
    stage->type("trainUI/rows/heavyInfantryUI/count/number", std::to_string(count));
    stage->step();
    stage->tap("BtnDoTrain");
    stage->step(5);
    u()->popups->closeAll();
  }
  int64_t gifts() const { return db()["playerInfo"]["broDonation"].n(); }
  void give(int64_t money) {
    const auto gift = XSONObject::obj({{"resource", XSONObject::obj({{"money", money}})}});
    EXPECT_TRUE(i()->brotherhood->donateToBrotherhood(gift));
    stage->step();  // what has changed is saved at the end of a frame
  }
};

TEST_F(TwoDevices, HaveAllThatHeDidOnEither) {
  takeUp("phone");
  i()->resources->incMoney(20'000);
  const auto soldiersBefore = soldiers(), giftsBefore = gifts();
  train(3);

  // The server is restarted while a gift is under way. He sees no more than that it takes a moment.
  server.stop();
  give(1000);
  until([&] { return i()->r->failedTimes == 1; });
  serverComesBack();
  untilSettled();
  EXPECT_EQ(gifts(), giftsBefore + 1000);
  EXPECT_TRUE(i()->r->globalStatus());
  EXPECT_FALSE(u()->wait->isWaiting());
  i()->chat->say(Chat::world, "Still here");
  until([&] {
    const auto said = i()->a->channel(Chat::world).msgReceived;
    return said.exists() && said.Count() > 0 && said[said.Count() - 1]["Content"].str("") == "Still here";
  });

  give(1000);  // and the game is killed behind it
  takeUp("phone");
  takeUp("tablet");
  EXPECT_EQ(soldiers(), soldiersBefore + 3);
  EXPECT_EQ(gifts(), giftsBefore + 2000);

  // The line is dead, he plays on, and the battery is empty.
  server.stop();
  train(2);
  i()->d->finishSaves();
  stage.reset();
  serverComesBack();
  takeUp("tablet");
  EXPECT_EQ(soldiers(), soldiersBefore + 5);

  takeUp("phone");
  EXPECT_EQ(soldiers(), soldiersBefore + 5);
  EXPECT_EQ(gifts(), giftsBefore + 2000);
  train(1);
  takeUp("tablet");
  EXPECT_EQ(soldiers(), soldiersBefore + 6);
  EXPECT_EQ(gifts(), giftsBefore + 2000);
}

// The tablet has taken the phone's place, and a restart of the server does not change that.
TEST_F(TwoDevices, TakeTurnsThoughTheServerForgot) {
  takeUp("phone");
  TestClient tablet(server);
  tablet.login("captain", "secret");
  const auto gems = onServer()["playerInfo"]["gem"].n();
  server.stop();
  serverComesBack();
  i()->resources->incGem(1000);
  i()->sync->heartbeat();
  until([&] { return !i()->r->globalStatus(); });
  EXPECT_EQ(i()->r->maintenanceMsg(), i()->lng->getLocalizedText("multiLogin"));
  EXPECT_EQ(server.player("captain")["playerInfo"]["gem"].n(), gems);
}

}  // namespace
}  // namespace game
