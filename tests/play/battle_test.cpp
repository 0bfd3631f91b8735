#include "rules/attack.h"
#include "rules/opponents.h"
#include "rules/reports.h"
#include "tests/play/played.h"
#include "ui/wait.h"

namespace game {
namespace {

class Fights : public Played {
 protected:
  void search() {
    stage->tap("BtnBattle/button");
    stage->step(8);
    stage->tap("match");
    until([&] { return !u()->wait->isWaiting(); });
    stage->step(10);
  }
};

TEST_F(Fights, Look) {
  playAs("captain");
  stage->step(5);
  picture("hud");
  stage->tap("BtnBattle/button");
  stage->step(10);
  picture("entrance");
  stage->tap("match");
  until([&] { return !u()->wait->isWaiting(); });
  stage->step(10);
  picture("opponent");
  u()->close();
  i()->opponents->getCampaignMatch();
  stage->step(10);
  picture("campaign");
}

}  // namespace
}  // namespace game
