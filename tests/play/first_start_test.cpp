#include "rules/leaving.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "tests/play/played.h"

namespace game {
namespace {

class FirstStart : public Played {
 protected:
  // From the very first frame, as the program begins.
  void openGame() {
    stage.reset();
    stage.emplace("Loading");
    until([] { return hubs().i && hubs().i->startup->panel() == Startup::Panel::servers; });
    stage->step(3);
  }
};

TEST_F(FirstStart, Pictures) {
  openGame();
  picture("servers");
  stage->tapRow("itemList", 0, "enterBtn");
  stage->step(2);
  picture("welcome");
  stage->tap("BtnLogin");
  stage->step(2);
  picture("login");
  stage->tap("loginUI/closeButton");
  stage->tap("BtnRegister");
  stage->step(20);
  picture("register");
}

TEST_F(FirstStart, AGuestPlaysAndIsKnownTheNextTime) {
  playAsGuest();
  const auto uuid = i()->d->uuid;
  i()->resources->incMoney(1234);
  const auto money = db()["playerInfo"]["money"]["curPoints"].n();
  i()->sync->heartbeat();
  until([&] { return i()->sync->allowHeartbeat(); });
  EXPECT_EQ(onServer()["playerInfo"]["money"]["curPoints"].n(), money);

  i()->d->syncLocalDB();
  startGame();
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  untilPlaying();
  EXPECT_EQ(i()->d->uuid, uuid);
  EXPECT_GE(db()["playerInfo"]["money"]["curPoints"].n(), money);
}

}  // namespace
}  // namespace game
