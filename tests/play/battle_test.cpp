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
  u()->close();
}

TEST_F(Fights, AreRead) {
  playAs("emperor");
  u()->open("messageUI");
  stage->step(10);
  picture("mail");
  stage->tap("attackTab");
  stage->step(4);
  picture("attacks");
  stage->tap("defenseTab");
  stage->step(4);
  picture("defences");
  for (const auto side : {Reports::Side::attack, Reports::Side::defence})
    for (const auto& [none, report] : i()->reports->all(side)) {
      i()->reports->read(side, report["urid"].str());
      stage->step(10);
      expectTextsFit("a report");
      picture("report-" + report["mode"].str() + (side == Reports::Side::attack ? "-atk" : "-def"));
      u()->close();
    }
}

}  // namespace
}  // namespace game
