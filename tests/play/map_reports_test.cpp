#include "rules/brotherhood.h"
#include "rules/reports.h"
#include "tests/play/on_the_map.h"

namespace game {
namespace {

// What players read about their battles on the map.
class MapReports : public OnTheMap {
 protected:
  // The text of `part` in the first row of a list.
  static std::string textIn(const Ref<Object>& list, const char* part) {
    return list->below().at(0)->find(part)->get<Text>()->text();
  }
  XSONObject fights() const { return i()->battlefields->place("c04")["battleKeys"]; }
  // Sends an army to c04 and lets the battles there go on until `isDone`.
  void attack(int men, const std::function<bool()>& isDone) {
    send("rally1", men);
    send("c04", men);
    arrive("c04", i()->d->username);
    std::set<std::string> seen;
    until([&] {
      if (isDone()) return true;
      if (fights().Count() > 0 && seen.insert(fights().keyAt(0)).second) pass(21);
      return false;
    });
  }
  int count() const { return i()->reports->all(Reports::onMap).Count(); }
  // The result of the battle between captain and emperor, as the report of `reader` tells it. Other players'
  // battles have reports, too.
  std::string result(const char* reader) {
    u()->open("rtsHistoryUI");
    stage->step(10);
    stage->tap("reportsTab");
    look((std::string("map-reports-") + reader).c_str());
    size_t row = 0;
    while (i()->reports->all(Reports::onMap)[int(row)]["attackerName"].str() != "captain") ++row;
    stage->tapRow("reportsPage/reportList", row, "infoButton");
    look((std::string("map-report-") + reader).c_str());
    EXPECT_EQ(stage->text("reportUI/defenderName"), "emperor");
    EXPECT_TRUE(textIn(stage->find("attackers"), "unitNr").starts_with("200"));
    EXPECT_TRUE(textIn(stage->find("defenders"), "unitNr").starts_with(defenders));
    const auto words = stage->text("reportUI/result");
    stage->tap("reportUI/BtnClose");
    return words;
  }
  std::string defenders;  // how many there were
};

// The screen of a place shows who fights there; afterwards the report tells each player their own side. A
// deleted report doesn't come back with the next heartbeats.
TEST_F(MapReports, TellEachPlayerTheirOwnSide) {
  playAs("emperor");
  enter();
  attack(2000, [&] {
    return i()->battlefields->holderOf(i()->battlefields->place("c04")) == Battlefields::Holder::player;
  });

  const auto emperor = i()->d->uuid;
  useMachine("another");
  playAs("captain");
  i()->brotherhood->quitBrotherhood();  // which is the emperor's, too
  until([&] { return !i()->brotherhood->isPlayerInBrotherhood(); });
  i()->battlefields->getRTSInitData();
  until([&] { return i()->battlefields->hasList() && i()->rtsX->isConnected; });
  EXPECT_TRUE(i()->battlefields->join(i()->battlefields->list()[0]));
  until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
  const auto fight = i()->d->uuid + ":" + emperor;
  attack(200, [&] { return fights().HasField(fight); });
  i()->battlefields->chosen.place = "c04";
  u()->open("rtsLocationUI");
  look("place-battle");
  const auto battles = stage->find("battlingList");
  EXPECT_EQ(textIn(battles, "p1/who"), "captain");
  EXPECT_EQ(textIn(battles, "p2/who"), "emperor");
  EXPECT_EQ(textIn(battles->below()[0]->find("p1Units"), "count"), "200");
  defenders = textIn(battles->below()[0]->find("p2Units"), "count");
  pass(20);
  until([&] { return !fights().HasField(fight); });
  stage->step();
  EXPECT_EQ(battles->below().size(), size_t(fights().Count()));
  heartbeat();

  EXPECT_EQ(count(), 1);
  EXPECT_NE(result("attacker").find("Defeat"), std::string::npos);
  stage->tapRow("reportsPage/reportList", 0, "deleteButton");
  for (int k = 0; k < 2; ++k) {
    EXPECT_EQ(count(), 0);
    heartbeat();
  }
  expectAgreement();

  useMachine("machine");
  playAs("emperor");
  EXPECT_NE(result("defender").find("Victory"), std::string::npos);
}

}  // namespace
}  // namespace game
