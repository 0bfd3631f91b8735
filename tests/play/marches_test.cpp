#include "engine/slider.h"
#include "rules/attack.h"
#include "rules/campaigns.h"
#include "tests/play/on_the_map.h"
#include "ui/amount_chooser.h"
#include "worldmap/rts_march.h"

namespace game {
namespace {

// Soldiers go from the camp to a rally point, and from there to a free place: the map shows the march, and
// the place is the player's.
TEST_F(OnTheMap, SoldiersTakeAPlace) {
  playAs("emperor");
  enter();
  const auto before = at("camp");
  send("rally1", 300);
  EXPECT_EQ(at("camp"), before - 300);
  EXPECT_EQ(at("rally1"), 300);
  i()->battlefields->chosen.place = "c04";
  u()->open("rtsDeployUI");
  look("deploy");
  const auto chooser =
      stage->find("rtsDeployUI/units")->children().front()->find("count")->get<AmountChooser>();
  chooser->slider->moveTo(0.999);
  EXPECT_EQ(chooser->amount(), 299);
  send("c04", 100);
  EXPECT_EQ(at("rally1"), 200);
  i()->battlefields->chosen.place = "c07";
  u()->open("rtsDeployUI");
  stage->step(3);
  EXPECT_EQ(chooser->amount(), 0);
  u()->close();
  const auto marches = i()->marches->underWay();
  const auto ours = std::ranges::find_if(marches, [](const auto& march) {
    return march.second.to == "c04" && march.second.whose == Marches::Whose::player;
  });
  ASSERT_NE(ours, marches.end());
  pass(double(ours->second.end - i()->d->serverTime) / 2000);
  i()->battlefields->chosen.place = "c04";
  look("march");
  stage->tap("deployBtn/button");
  look("place-deploy");
  stage->tap("infoTab");
  look("place-info");
  u()->close();

  pass(double(ours->second.end - i()->d->serverTime) / 1000 + 1);
  until([&] { return at("c04") == 100 && i()->battlefields->isOurs("c04"); });
  EXPECT_FALSE(i()->marches->underWay().contains(ours->first));
}

// The map shows at most five marches on one way; the screen of the place lists all, the player's own first.
TEST_F(OnTheMap, ManyArmiesMarchOneWay) {
  playAs("emperor");
  enter();
  const auto march = [&](const char* who) {
    return BSONObject::obj({{"sourceCity", "rally1"},
                            {"targetCity", "c04"},
                            {"startTime", i()->d->serverTime},
                            {"channelMarchEnd", i()->d->serverTime + 60'000},
                            {"username", who},
                            {"vipPoints", 0}});
  };
  auto own = i()->battlefields->own("c04")["marchData"];
  for (int k = 0; k < 7; ++k) own.SetField("m" + std::to_string(k), march("emperor"));
  i()->battlefields->broSection("c04")["marchData"].SetField("a", march("captain"));
  stage->step(3);
  EXPECT_EQ(std::ranges::count_if(
                stage->find("marchUI")->children(),
                [](const auto& shown) { return shown->template get<RTSMarch>()->id.starts_with("m"); }),
            5);
  i()->battlefields->chosen.place = "c04";
  u()->open("rtsLocationUI");
  stage->step(3);
  stage->tap("deployTab");
  look("many-marches");
  const auto rows = stage->find("marchList")->children();
  ASSERT_EQ(rows.size(), 8u);
  EXPECT_EQ(rows.back()->find("playerName")->get<Text>()->text(), "captain");
}

// Gems shorten a march by what was paid for, and the server has the same times.
TEST_F(OnTheMap, AMarchIsSpedUpOrRecalled) {
  playAs("emperor");
  enter();
  send("rally1", 300);
  send("c04", 100);
  const auto march = [&] {
    for (const auto& [id, one] : i()->marches->underWay())
      if (one.to == "c04" && one.whose == Marches::Whose::player) return one;
    return Marches::March();
  };
  const auto end = march().end, gems = db()["playerInfo"]["gem"].n(), home = at("camp");
  EXPECT_TRUE(i()->marches->speedUp(march(), 60));
  until([&] { return !u()->wait->isWaiting() && march().end == end - 60'000; });
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems - 3);
  i()->marches->recall(march());
  until([&] { return !u()->wait->isWaiting() && at("rally1") == 300; });
  EXPECT_TRUE(march().umid.empty());
  EXPECT_EQ(at("camp"), home);  // the army is back where it came from, and nowhere else

  // Speeding up an army that has arrived meanwhile costs nothing.
  send("c04", 100);
  const auto arrived = march();
  const auto left = db()["playerInfo"]["gem"].n();
  pass(double(arrived.end - i()->d->serverTime) / 1000 + 5);
  EXPECT_TRUE(i()->marches->speedUp(arrived, 60));
  until([&] { return !u()->wait->isWaiting() && db()["playerInfo"]["gem"].n() == left; });
}

// The army arrives while the player is still asked: the question closes with the army's row.
TEST_F(OnTheMap, TheQuestionToRecallClosesWhenTheArmyArrives) {
  playAs("emperor");
  enter();
  send("rally1", 300);
  send("c04", 100);
  i()->battlefields->chosen.place = "c04";
  stage->step(2);
  stage->tap("deployBtn/button");
  stage->step(12);
  stage->tapRow("marchList", 0, "recallBtn");
  stage->step(3);
  EXPECT_EQ(stage->text("infoLable"), i()->lng->getLocalizedText("RecallHint"));
  arrive("c04", "emperor");
  until([&] { return !stage->find("confirmUI")->isVisible(); });
}

// A recalled army that came directly from the camp returns there, but for units that the camp no longer has.
TEST_F(OnTheMap, ARecalledArmyReturnsToTheCamp) {
  playAs("emperor");
  enter();
  const auto before = at("camp");
  const auto troops = i()->marches->troopsAt("camp");
  const auto soldiers = [&](int kind, int phases) {
    return BSONObject::obj({{"own", 50}, {"unitPhase", troops[kind]["unitPhase"].n() + phases}});
  };
  const auto units = BSONObject::obj({{troops.keyAt(0), soldiers(0, 0)}, {troops.keyAt(1), soldiers(1, 1)}});
  const auto march =
      BSONObject::obj({{"umid", "m1"}, {"sourceCity", "camp"}, {"targetCity", "rally1"}, {"units", units}});
  i()->r->answers.add("rtsRecallCallback",
                      BSONObject::obj({{"request", "success"}, {"recalledMarch", march}}));
  stage->step(3);
  EXPECT_EQ(at("camp"), before + 50);
}

// There may also be special units at a place; those that are sent keep their group.
TEST_F(OnTheMap, SpecialUnitsGoAlong) {
  playAs("emperor");
  enter();
  send("rally1", 300);
  auto there = i()->battlefields->own("rally1")["deployData"];
  there.SetField("special", BSONObject::obj({{"Catapult", BSONObject::obj({{"own", 1}})}}));
  i()->battlefields->chosen.place = "c04";
  u()->open("rtsDeployUI");
  stage->step(3);
  EXPECT_EQ(stage->find("rtsDeployUI/units")->children().size(), 2u);
  EXPECT_TRUE(i()->marches->deploy("rally1", "c04", {{there["units"].keyAt(0), 100}, {"Catapult", 1}}));
  const auto orders = db()["playerInfo"]["openOrders"].ToString();
  EXPECT_NE(orders.find(R"("special":{"Catapult":{"own":1}})"), std::string::npos) << orders;
  until([&] { return !u()->wait->isWaiting(); });
}

// More soldiers than there are, a place that is closed, or a battle under way: all soldiers stay where they
// are.
TEST_F(OnTheMap, ARefusedMarchLeavesTheSoldiersAtHome) {
  playAs("emperor");
  enter();
  const auto before = at("camp");
  const auto kind = i()->marches->troopsAt("camp").keyAt(0);
  EXPECT_FALSE(i()->marches->deploy("camp", "rally1", {{kind, before * 2}}));
  std::string taken;
  for (const auto& [key, place] : i()->battlefields->active()["cities"])
    if (i()->battlefields->holderOf(place) == Battlefields::Holder::other) taken = key;
  EXPECT_TRUE(i()->marches->deploy("camp", taken, {{kind, 5}}));
  until([&] { return !u()->wait->isWaiting(); });
  stage->step(3);
  EXPECT_EQ(at("camp"), before);
  i()->campaigns->getCampaignMatch();
  until([&] { return i()->attack->attack(); });
  for (const bool isAnswered : {false, true}) {
    until([&] { return i()->attack->canBattle() || !isAnswered; });
    EXPECT_FALSE(i()->marches->deploy("camp", "rally1", {{kind, 5}}));
  }
  pass(11);
  EXPECT_TRUE(i()->marches->deploy("camp", "rally1", {{kind, 5}}));
  until([&] { return !u()->wait->isWaiting(); });
}

// The order reaches a battlefield that the player has left for another one.
TEST_F(OnTheMap, AMarchOnABattlefieldThatWasLeftIsRefusedWithTheReason) {
  playAs("emperor");
  enter();
  const auto before = at("camp");
  EXPECT_TRUE(i()->battlefields->rematch(false));
  EXPECT_TRUE(i()->marches->deploy("camp", "rally1", {{i()->marches->troopsAt("camp").keyAt(0), 5}}));
  untilToast(i()->lng->getLocalizedText("ArenaLeft"));
  EXPECT_GE(at("camp"), before);
}

// With an empty camp nobody can be sent to a rally point. To be told to begin there would not help the
// player.
TEST_F(OnTheMap, WithoutSoldiersToSendAHintSaysWhy) {
  playAs("emperor");
  enter();
  for (const auto& kind : i()->marches->troopsAt("camp").keys()) db()["units"][kind].SetField("own", 0);
  i()->sync->setUnits();
  i()->battlefields->chosen.place = "rally1";
  u()->open("rtsDeployUI");
  stage->step(3);
  EXPECT_EQ(stage->text("rallyHint"), i()->lng->getLocalizedText("BattleNeedTroop"));
  // There are no soldiers on the map, either.
  i()->battlefields->own("c12")["deployData"].RemoveField("units");
  i()->battlefields->chosen.place = "c04";
  for (const auto language : languages) {
    showLanguage(language);
    look(("nobody-there-" + std::string(language)).c_str());
    EXPECT_EQ(stage->text("rallyHint"), i()->lng->getLocalizedText("RallyDeployFirst"));
  }
}

TEST_F(OnTheMap, MarchesTakeAsLongAsTheSlowest) {
  playAs("emperor");
  enter();
  const auto& marches = *i()->marches;
  const auto far = double(marches.getRTSCityDistance("c01", "c02"));
  for (const char* camp : {"camp", "Camp"}) EXPECT_EQ(marches.getRTSCityDistance(camp, "c02"), 0);
  const auto plain = marches.marchTime("c01", "c02", {{"Tank", 5}, {"Catapult", 1}, {"Nobody", 9}});
  EXPECT_EQ(plain.plain, std::lround(far * 100 / 25));
  EXPECT_EQ(marches.marchTime("c01", "c02", {{"Tank", 5}, {"Catapult", 0}}).plain,
            std::lround(far * 100 / 70));
  i()->battlefields->active()["player"].SetField("speedBuff", 25);
  const auto fast = marches.marchTime("c01", "c02", {{"Catapult", 1}});
  EXPECT_EQ(fast.plain, plain.plain);
  EXPECT_EQ(fast.seconds, plain.plain - plain.plain / 4);
}

}  // namespace
}  // namespace game
