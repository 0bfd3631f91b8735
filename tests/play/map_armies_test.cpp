#include <array>
#include <map>
#include <set>

#include "engine/image.h"
#include "tests/play/on_the_map.h"
#include "tests/server/test_client.h"
#include "ui/banners.h"
#include "ui/rows.h"
#include "worldmap/rts_location.h"
#include "worldmap/rts_march.h"

namespace game {
namespace {

// What armies of several players do to each other on one battlefield.
class MapArmies : public OnTheMap {
 protected:
  // Another player joins the same battlefield from their own device.
  void join(TestClient& other) { EXPECT_EQ(other.operate(field(), "joinArena")["request"].str(), "success"); }
  const std::string& field() const { return i()->battlefields->activeUAID(); }
  Battlefields::Holder holder(const std::string& place) const {
    return i()->battlefields->holderOf(i()->battlefields->place(place));
  }
  void joinAsCaptain() {
    playAs("captain");
    i()->battlefields->getRTSInitData();
    until([&] { return i()->battlefields->hasList() && i()->rtsX->isConnected; });
    i()->battlefields->join(i()->battlefields->list()[0]);
    until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
    stage->step(3);
  }
  // The player takes a place that nobody holds.
  void occupy(const std::string& place, int men) {
    send("rally1", men);
    send(place, men);
    arrive(place, i()->d->username);
    until([&] { return holder(place) == Battlefields::Holder::player && at(place) == men; });
  }
  bool isBattleAt(const std::string& place) {
    return thingOf<RTSLocation>(stage->find("cityList"), place)->battlingUI->isVisible();
  }
  void lookAt(const std::string& place) {
    stage->find("mapGround")
        ->get<Ground>()
        ->lookAt(thingOf<RTSLocation>(stage->find("cityList"), place)->object().position());
  }
  // Waits until no banner is left.
  void untilNoBanner() {
    for (int k = 0; k < 3000 && u()->banners->broadcast(); ++k) stage->step();
    EXPECT_FALSE(u()->banners->broadcast());
  }
  bool hasReport(const std::string& attacker, const std::string& defender) {
    heartbeat();
    for (const auto& [unused, report] : db()["battles"]["arenaReports"])
      if (report["attackerName"].str() == attacker && report["defenderName"].str() == defender) return true;
    return false;
  }
  // Another player sends an army to `place`; returns whose march the client takes it for.
  Marches::Whose marchOfOther(TestClient& other, const std::string& place, int men) {
    other.march(field(), "camp", "rally1", men);
    other.march(field(), "rally1", place, men);
    until([&] { return !marchTo(place, other.username).umid.empty(); });
    return marchTo(place, other.username).whose;
  }
  // Waits until all battles at a place are over.
  void untilBattlesEnd(const std::string& place) {
    until([&] { return isBattleAt(place); });
    for (Rounds rounds; isBattleAt(place); ++rounds) pass(21);
  }
  std::set<std::string> newsOf(const std::string& place) const {
    std::set<std::string> all;
    for (const auto& [unused, notice] : i()->battlefields->active()["notificationArray"])
      if (notice["cityKey"].str("") == place || notice["targetCity"].str("") == place)
        all.insert(notice["notifyType"].str());
    return all;
  }
};

// A battle decides after 20 seconds who has a place, and leaves news and a report.
TEST_F(MapArmies, PlacesAreWonAndLost) {
  playAs("emperor");
  enter();
  const std::string prey = "c03", weak = "c04";
  ASSERT_EQ(holder(prey), Battlefields::Holder::other);
  const auto owner = i()->battlefields->place(prey)["ownerInfo"]["username"].str();
  send("rally1", 300);
  send(prey, 300);
  arrive(prey, "emperor");
  until([&] { return isBattleAt(prey); });
  lookAt(prey);
  look("battle");
  untilBattlesEnd(prey);
  until([&] { return holder(prey) == Battlefields::Holder::player && at(prey) > 0; });
  EXPECT_TRUE(hasReport("emperor", owner));
  EXPECT_EQ(newsOf(prey), (std::set<std::string>{"newBattleStarted", "arenaBattleEnded", "cityNewOwner"}));

  occupy(weak, 1);
  until([&] { return newsOf(weak).contains("marchEnd"); });
  TestClient stranger(server);
  stranger.enroll("Ada", "secret1");
  join(stranger);
  EXPECT_EQ(marchOfOther(stranger, weak, 1000), Marches::Whose::other);
  arrive(weak, "Ada");
  untilBattlesEnd(weak);
  until([&] { return holder(weak) == Battlefields::Holder::other && at(weak) == 0; });
  EXPECT_TRUE(hasReport("Ada", "emperor"));
}

TEST_F(MapArmies, SoldiersLeaveFromTheNearestPlace) {
  playAs("emperor");
  sidesMayDiffer = true;
  enter();
  const std::array<std::string, 3> own{"c01", "c07", "c12"};
  for (int men = 10; const auto& place : own)
    i()->battlefields->own(place).SetField(
        "deployData", XSONObject::Parse(R"({"units":{"Archer":{"own":)" + std::to_string(men++) + "}}}"));
  std::set<std::string> nearest;
  for (const char* target : {"c02", "c08", "c11"}) {
    i()->battlefields->chosen.place = target;
    u()->open("rtsDeployUI");
    stage->step(3);
    const auto source = i()->marches->sourcesFor(target).front();
    const auto row = stage->find("rtsDeployUI/units")->children().front();
    EXPECT_EQ(row->find("ownCount")->get<Text>()->text(),
              i()->lng->getLocalizedText("OwnedNr", {std::to_string(at(source))}));
    nearest.insert(source);
    u()->close();
    stage->step(3);
  }
  EXPECT_GT(nearest.size(), 1u);
}

// Members of a brotherhood see each other's marches and defend places together.
TEST_F(MapArmies, BrothersDefendAPlaceTogether) {
  joinAsCaptain();
  const char* place = "c04";
  occupy(place, 30);

  TestClient emperor(server), stranger(server);
  emperor.login("emperor", "secret");
  EXPECT_EQ(marchOfOther(emperor, place, 900), Marches::Whose::fellow);
  i()->battlefields->chosen.place = place;
  look("a brother comes");
  arrive(place, "emperor");
  until([&] { return i()->battlefields->broSection(place)["deployData"].HasField(emperor.uuid); });

  stranger.enroll("Ada", "secret1");
  join(stranger);
  marchOfOther(stranger, place, 300);
  arrive(place, "Ada");
  untilBattlesEnd(place);
  EXPECT_TRUE(i()->battlefields->isOurs(place));
  EXPECT_TRUE(hasReport("Ada", "captain"));
}

// Members of a brotherhood have armies at each other's places; one member is removed, another takes a new
// name. All see it within half a minute, and an army that was sent to help attacks nobody.
TEST_F(MapArmies, ARemovedMembersArmiesBecomeStrangers) {
  joinAsCaptain();
  TestClient emperor(server), guest(server);
  emperor.login("emperor", "secret");
  guest.enrollGuest("DE");
  const auto ubid = db()["interact"]["ubid"].str();
  const auto order = [&](const char* mode, const char* member, const std::string& uuid) {
    emperor.ask("BrotherhoodOperation", XSONObject::obj({{"mode", mode}, {member, uuid}}));
  };
  guest.ask("BrotherhoodApply", XSONObject::obj({{"ubid", ubid}}));
  order("accept", "applicantID", guest.uuid);
  join(guest);
  guest.march(field(), "camp", "c01", 50);
  emperor.march(field(), "camp", "c02", 50);
  occupy("c04", 30);
  marchOfOther(emperor, "c04", 200);
  send("rally1", 60);
  send("c02", 20);
  arrive("c02", "captain");
  until([&] { return at("c02") == 20 && holder("c01") == Battlefields::Holder::fellow; });
  look("friends");

  const auto nameOf = [&](const char* place) {
    return i()->battlefields->place(place)["ownerInfo"]["username"].str();
  };
  EXPECT_EQ(nameOf("c01"), guest.username);
  marchOfOther(emperor, "c12", 10);
  const auto colour = [&] {
    return thingOf<RTSMarch>(stage->find("marchUI"), marchTo("c12", "emperor").umid)->foot->tint();
  };
  EXPECT_EQ(colour(), engine::colourNamed("marchFellow"));
  guest.ask("BindAccount", XSONObject::obj({{"username", "Bob"},
                                            {"password", "secret2"},
                                            {"nation", "JP"},
                                            {"latitude", 0},
                                            {"longitude", 0}}));
  until([&] { return nameOf("c01") == "Bob"; }, 5);

  // The player means to help, not knowing of the removal yet: the server refuses the army.
  order("kick", "memberID", i()->d->uuid);
  i()->battlefields->chosen.place = "c02";
  EXPECT_TRUE(i()->marches->deploy("rally1", "c02", {{i()->marches->troopsAt("rally1").keyAt(0), 10}}));
  until([&] { return !u()->wait->isWaiting(); });
  until([&] { return at("rally1") == 80 && at("c02") == 0; }, 5);
  pass(33);
  until([&] { return holder("c02") == Battlefields::Holder::other; }, 5);
  until([&] { return colour() == engine::colourNamed("marchOther"); }, 5);
  lookAt("c02");
  look("strangers");
  until([&] { return !i()->battlefields->broSection("c02").exists(); }, 5);
  EXPECT_EQ(stage->text("deployBtn/title"), i()->lng->getLocalizedText("Attack"));
  pass(3600);
  heartbeat();
  const auto battles = db()["battles"]["arenaReports"];  // only computer players may have attacked
  for (const auto& [none, report] : battles)
    for (const auto* name : {"attackerName", "defenderName"})
      EXPECT_TRUE(report[name].str() != "emperor" && report[name].str() != "Bob");
  EXPECT_TRUE(battles.Count() > 0 || at("c04") == 10);
}

// The castle gives its holder a weapon every eight hours, and the crown after a day.
TEST_F(MapArmies, HoldingTheCastleForADayWinsTheThrone) {
  joinAsCaptain();
  const char* castle = "c06";
  const auto king = [&] { return i()->thrones->throne("World")["positions"]["king"]["username"].str(); };
  until([&] { return i()->thrones->throne("World").exists(); });
  EXPECT_NE(king(), "captain");
  for (const auto& type : i()->marches->troopsAt("camp").keys())  // computer players attack the castle, too
    db()["units"][type].SetField("own", 2000);
  i()->sync->setUnits();
  heartbeat();
  occupy(castle, 2000);
  pass(61);
  until([&] { return stage->text("winnerName") == "captain"; });
  look("crown");

  pass(8 * 3600);  // in one step: computer players attack nobody who is away
  i()->battlefields->chosen.place = castle;
  u()->open("rtsLocationUI");
  stage->step(3);
  look("weapon");
  stage->tap("weaponRewardBtn");
  until([&] { return !u()->wait->isWaiting() && !stage->find("weaponRewardBtn")->isVisible(); });
  ASSERT_FALSE(u()->toasts->list().empty());
  EXPECT_NE(u()->toasts->list().back().text.find(" Lv "), std::string::npos);  // the message names the weapon
  look("won weapon");
  u()->close();
  expectAgreement();                           // otherwise another device would not have the weapon
  i()->battlefields->getRandomWeapon(castle);  // as if this device had not heard of it yet
  untilToast("This place has no weapon for you now.");

  pass(16 * 3600);
  until([&] { return stage->find("lockCDUI")->isVisible(); });
  look("king");
  u()->open("throneUI");
  until([&] { return king() == "captain"; });
  look("new king");
  heartbeat();
  EXPECT_EQ(db()["playerInfo"]["thronePositions"]["World"].str(""), "king");
}

// Presidents open new march channels to the castles every day. A map that is open shows them.
TEST_F(MapArmies, AMarchChannelToTheCastleIsAlwaysOpen) {
  joinAsCaptain();
  const auto left = [&] {
    const auto way = i()->battlefields->broSection("c06")["marchChannels"]["way-c06"];
    return way["startTime"].n() + way["duration"].n() - i()->d->serverTime;
  };
  pass(double(left()) / 1000 - 5);
  stage->step(30);
  pass(10);
  until([&] { return left() > 0; });
}

// What places yield while the player is away from the map, or from the game, is paid later. Old news appears
// only in the history, not as a banner.
TEST_F(MapArmies, YieldsArePaidLaterAndOldNewsIsSilent) {
  playAs("emperor");
  enter();
  const char* mine = "c10";  // a gem an hour
  occupy(mine, 2000);
  const auto gems = [&] { return db()["playerInfo"]["gem"].n(); };
  const auto yielded = [&] { return i()->battlefields->active()["player"]["gemTotal"].n(); };
  const auto before = gems() - yielded();
  untilNoBanner();
  u()->view->leave();
  until([&] { return !u()->view->isMap() && !u()->view->isChanging(); });
  pass(3600);
  i()->battlefields->enter(field());
  until([&] { return u()->view->isMap() && yielded() == 1; });
  EXPECT_EQ(gems() - yielded(), before);
  EXPECT_FALSE(u()->banners->broadcast());

  heartbeat();
  stage.reset();
  server.advance(3'600'000);
  restartGame();
  heartbeat();
  enter();
  until([&] { return yielded() == 2 && gems() - yielded() == before; });
  EXPECT_FALSE(u()->banners->broadcast());
}

// The game on the first device ends, and the second one shows the same armies, none of them twice.
TEST_F(MapArmies, AnotherDeviceShowsTheSameArmies) {
  playAs("emperor");
  enter();
  send("rally1", 300);
  send("c04", 100);
  heartbeat();
  const auto armies = [&] {
    std::map<std::string, int64_t> all;
    for (const auto& place : i()->battlefields->active()["cities"].keys())
      if (const auto men = at(place)) all[place] = men;
    for (const auto& [id, march] : i()->marches->underWay())
      if (march.whose == Marches::Whose::player) ++all[id];
    return all;
  };
  const auto before = armies();
  EXPECT_EQ(before.at("rally1"), 200);
  const auto camp = at("camp");

  useMachine("another");
  playAs("emperor");
  enter();
  EXPECT_EQ(armies(), before);
  EXPECT_EQ(at("camp"), camp);
  pass(1);
  EXPECT_EQ(armies(), before);
  heartbeat();
  expectAgreement();

  TestClient third(server);
  third.login("emperor", "secret");
  third.ask("InitRTSSession", XSONObject::obj({{"sessionKey", third.key}}));
  i()->sync->heartbeat();
  until([&] { return !i()->r->globalStatus(); });
}

}  // namespace
}  // namespace game
