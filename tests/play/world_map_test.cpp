#include <fstream>
#include <sstream>

#include "data/member_at.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/scene.h"
#include "tests/play/on_the_map.h"
#include "ui/cover.h"
#include "ui/entry_tile.h"
#include "ui/popups.h"
#include "ui/rows.h"
#include "ui/toasts.h"
#include "worldmap/rts_location.h"
#include "worldmap/rts_march.h"
#include "worldmap/strike.h"

namespace game {
namespace {

TEST_F(OnTheMap, LooksNearAndFar) {
  playAs("emperor");
  enter();
  EXPECT_EQ(stage->find("cityList")->children().size(), 14u);  // thirteen, and the light on the chosen one
  look("map-middle");
  const auto eye = stage->find("mapCamera")->get<engine::Camera>();
  eye->setHalfHeight(1000);
  look("map-far");
  eye->setHalfHeight(500);
  const auto castle = eye->toScreen({0, 180, 0});
  stage->tapAt({castle.x, castle.y});
  EXPECT_EQ(i()->battlefields->chosen.place, "c06");
  look("map-near");
  stage->tapAt({600, 100});
  EXPECT_EQ(i()->battlefields->chosen.place, "");
  stage->tap("drawerBtn");
  look("map-buttons");
  EXPECT_TRUE(stage->find("mapDrawer/buttons")->isOn());
  stage->tapAt({600, 100});
  EXPECT_FALSE(stage->find("mapDrawer/buttons")->isOn());
  stage->tap("drawerBtn");
  stage->tap("guideBtn/button");
  look("map-guide");
  EXPECT_TRUE(stage->find("articles/battlesPage")->isVisible());
}

// Also at the edge of the land, and from afar, each place has its buttons where a finger reaches them.
TEST_F(OnTheMap, EachPlaceHasItsButtonsInReach) {
  playAs("emperor");
  enter();
  const auto eye = stage->find("mapCamera")->get<engine::Camera>();
  for (float view : {375.0f, 600.0f, 1024.0f})
    for (const auto& key : i()->battlefields->active()["cities"].keys()) {
      eye->setHalfHeight(view);
      stage->step();
      thingOf<RTSLocation>(stage->find("cityList"), key)->clicked({});
      stage->step();
      const bool isRally = Battlefields::isRally(key);
      for (const std::string button :
           {isRally ? "rallyDeployBtn" : "deployBtn", isRally ? "" : "bombBtn", "infoBtn"}) {
        if (button.empty()) continue;
        SCOPED_TRACE(key + " " + button + " " + std::to_string(view));
        stage->tap(button + "/button");
        stage->step(2);
        EXPECT_TRUE(u()->popups->isOpen());
        u()->popups->closeAll();
        stage->step(2);
      }
    }
}

// Whatever he wishes while one gives way to the other, one of them is there in the end, and whole.
TEST_F(OnTheMap, TheLastWishCounts) {
  playAs("emperor");
  enter();
  const auto shown = [&] {
    std::string layers;
    for (const char* layer : {"RTSBG", "RTSMiddle", "RTSUI", "BackUICanvas", "BuildingUICanvas", "hud"})
      layers += stage->find(layer)->isVisible() ? "1" : "0";
    return layers;
  };
  const auto settle = [&] {
    stage->step(20);
    return shown();
  };
  EXPECT_EQ(shown(), "111000");
  stage->tap("BtnQuit");
  u()->view->leave();
  stage->step(3);
  i()->battlefields->enter(i()->battlefields->activeUAID());
  EXPECT_EQ(settle(), "111000");
  u()->view->leave();
  stage->step(2);
  i()->battlefields->enter(i()->battlefields->activeUAID());
  u()->view->leave();
  EXPECT_EQ(settle(), "000111");
}

// The server forgets who looks at which battlefield when the line drops, and who he is when it is restarted.
TEST_F(OnTheMap, NewsComeAgainAfterTheLineHasDropped) {
  playAs("emperor");
  enter();
  const auto version = [&] { return i()->battlefields->active()["player"]["privateVersion"].n(); };
  const auto expectNews = [&] {
    until([&] { return i()->rtsX->isConnected; });
    const auto before = version();
    pass(61);  // what his places yield in a minute
    until([&] { return version() > before; });
  };
  i()->rtsX->closeConnection();
  expectNews();
  server.stop();
  serverComesBack();
  expectNews();
}

// From the camp to the rally point, from there to a free place: the way is drawn, and the place is his.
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
  send("c04", 100);
  EXPECT_EQ(at("rally1"), 200);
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

// On the map there is room for five of them; the list of the place has all.
TEST_F(OnTheMap, ManyArmiesMarchOneWay) {
  playAs("emperor");
  enter();
  auto own = i()->battlefields->own("c04")["marchData"];
  for (int k = 0; k < 7; ++k)
    own.SetField("m" + std::to_string(k), BSONObject::obj({{"sourceCity", "rally1"},
                                                           {"targetCity", "c04"},
                                                           {"startTime", i()->d->serverTime},
                                                           {"channelMarchEnd", i()->d->serverTime + 60'000},
                                                           {"username", "emperor"},
                                                           {"vipPoints", 0}}));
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
  EXPECT_GE(stage->find("marchList")->children().size(), 7u);
}

// Gems make an army faster by as much as they are worth; the server sees the same times.
TEST_F(OnTheMap, AnArmyIsHurriedOrTurnsBack) {
  playAs("emperor");
  enter();
  send("rally1", 300);
  send("c04", 100);
  const auto march = [&] {
    for (const auto& [id, one] : i()->marches->underWay())
      if (one.to == "c04" && one.whose == Marches::Whose::player) return one;
    return Marches::March();
  };
  const auto end = march().end, gems = db()["playerInfo"]["gem"].n();
  EXPECT_TRUE(i()->marches->hurry(march(), 60));
  until([&] { return !u()->wait->isWaiting() && march().end == end - 60'000; });
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems - i()->marches->getAccePrice(60));
  i()->marches->recall(march());
  until([&] { return !u()->wait->isWaiting() && at("rally1") == 300; });
  EXPECT_TRUE(march().umid.empty());

  // One that is there by now is not hurried any more.
  send("c04", 100);
  const auto arrived = march();
  const auto left = db()["playerInfo"]["gem"].n();
  pass(double(arrived.end - i()->d->serverTime) / 1000 + 5);
  EXPECT_TRUE(i()->marches->hurry(arrived, 60));
  until([&] { return !u()->wait->isWaiting() && db()["playerInfo"]["gem"].n() == left; });
}

// A recalled army that came straight from the camp goes home, as far as its units still serve there.
TEST_F(OnTheMap, AnArmyOfTheCampGoesHome) {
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

// Not only ordinary soldiers stand on a map; whoever is chosen goes along in his own group.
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

// More than there are, or to where nobody may go: all are where they were.
TEST_F(OnTheMap, WhoIsRefusedStaysAtHome) {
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
}

// With an empty camp nobody can be sent to the rally point; that he should begin there would not help him.
TEST_F(OnTheMap, AnEmptyCampIsTold) {
  playAs("emperor");
  enter();
  for (const auto& kind : i()->marches->troopsAt("camp").keys()) db()["units"][kind].SetField("own", 0);
  i()->sync->setUnits();
  i()->battlefields->chosen.place = "rally1";
  u()->open("rtsDeployUI");
  stage->step(3);
  EXPECT_EQ(stage->text("rallyHint"), i()->lng->getLocalizedText("BattleNeedTroop"));
}

TEST_F(OnTheMap, MarchesTakeAsLongAsTheSlowest) {
  playAs("emperor");
  enter();
  const auto& marches = *i()->marches;
  const auto far = double(marches.getRTSCityDistance("c01", "c02"));
  EXPECT_EQ(marches.getRTSCityDistance("camp", "c02"), 0);
  const auto plain = marches.marchTime("c01", "c02", {{"Tank", 5}, {"Catapult", 1}, {"Nobody", 9}});
  EXPECT_EQ(plain.plain, std::lround(far * 100 / 25));
  EXPECT_EQ(marches.marchTime("c01", "c02", {{"Tank", 5}, {"Catapult", 0}}).plain,
            std::lround(far * 100 / 70));
  i()->battlefields->active()["player"].SetField("speedBuff", 25);
  const auto fast = marches.marchTime("c01", "c02", {{"Catapult", 1}});
  EXPECT_EQ(fast.plain, plain.plain);
  EXPECT_EQ(fast.seconds, plain.plain - plain.plain / 4);
}

// He pays just what the battlefield takes, or stays outside.
TEST_F(OnTheMap, TheWayInHasItsPrice) {
  playAs("captain");
  stage->tap("BtnBattle");
  until([&] { return i()->battlefields->hasList(); });
  look("battle-entrance");
  stage->tap("worldMap");
  look("battlefields");
  const auto wanted = i()->battlefields->list()[0];
  ASSERT_FALSE(i()->battlefields->isJoined(wanted["uaid"].str()));
  i()->battlefields->chosen.uaid = wanted["uaid"].str();
  u()->openOver("rtsJoinConfirmUI");
  look("join");
  const auto honor = [&] { return db()["battles"]["gloryMedals"].n(); };
  const auto before = honor(), price = -i()->battlefields->entryCost(wanted)[0].second;
  EXPECT_GT(price, 0);
  const auto canJoin = [&](int64_t honour) {
    db()["battles"]["gloryMedals"].SetNumber(honour);
    stage->step();
    return stage->find("rtsJoinConfirmUI/joinBtn")->get<Button>()->usable();
  };
  EXPECT_FALSE(canJoin(price - 1));
  EXPECT_TRUE(canJoin(before));
  stage->tap("rtsJoinConfirmUI/joinBtn");
  until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
  until([&] { return i()->sync->allowHeartbeat() && honor() == before - price; });
  EXPECT_TRUE(i()->battlefields->isJoined(wanted["uaid"].str()));
}

TEST_F(OnTheMap, WaitsForAPalace) {
  playAs("settler");
  stage->tap("BtnBattle");
  stage->step(3);
  for (const std::string way : {"worldMap", "worldWar"})
    EXPECT_TRUE(stage->find("battleEntranceUI/" + way)->get<EntryTile>()->cover->isVisible()) << way;
}

TEST_F(OnTheMap, AKingFillsHisCourt) {
  playAs("emperor");
  enter();
  const auto throne = [&] { return i()->battlefields->throne("World"); };
  until([&] { return throne().exists(); });
  stage->tap("drawerBtn");
  stage->tap("throneBtn/button");
  look("throne");
  i()->battlefields->chosen.position = "general";
  u()->openOver("throneCandidatesUI");
  look("candidates");
  const auto uuid = throne()["candidates"][0]["uuid"].str();
  i()->battlefields->appoint("nobody");  // the server refuses, and it does not show
  until([&] { return !u()->wait->isWaiting(); });
  EXPECT_FALSE(throne()["positions"]["general"]["username"].exists());
  i()->battlefields->appoint(uuid);
  until([&] { return !u()->wait->isWaiting(); });
  EXPECT_EQ(throne()["positions"]["general"]["uuid"].str(), uuid);
  u()->close();
  u()->close();
  throne()["positions"]["king"].SetField("username", "who was king yesterday");
  u()->open("throneUI");
  until([&] { return throne()["positions"]["king"]["username"].str() == i()->d->username; });
  i()->battlefields->chosen.throne = "own";
  look("throne-own");
}

TEST_F(OnTheMap, RanksTellWhatHasBroughtAPlace) {
  playAs("emperor");
  enter();
  until([&] { return i()->battlefields->ranks().exists(); });
  u()->open("rtsRankUI");
  stage->step(3);
  for (const std::string page : {"player", "brotherhood", "nation"}) {
    stage->tap("rtsRankUI/" + page + "Tab");
    look(("ranks-" + page).c_str());
    EXPECT_GE(stage->find("rtsRankUI/" + page + "Page/ranks")->children().size(), 5u) << page;
  }
}

// What the server tells runs across the screen and stays in the history; a name that looks like a list is a
// name.
TEST_F(OnTheMap, NewsAreKept) {
  playAs("emperor");
  enter();
  const auto notice =
      BSONObject::obj({{"version", 1'000'000},
                       {"cmd", "notify"},
                       {"notifyType", "cityNewOwner"},
                       {"usid", "n1"},
                       {"cityKey", "c06"},
                       {"ts", i()->d->serverTime},
                       {"playerData", BSONObject::obj({{"username", "[GH]Bob"}, {"nation", "US"}})}});
  const auto place = BSONObject::obj({{"versionsData", BSONObject::arr({notice})}});
  i()->rtsX->answers.add("rtsxPullCallback",
                         BSONObject::obj({{"request", "success"},
                                          {"syncUAID", i()->battlefields->activeUAID()},
                                          {"citiesData", BSONObject::obj({{"c06", place}})}}));
  stage->step(5);
  u()->open("rtsHistoryUI");
  look("history");
  EXPECT_EQ(stage->find("notificationList")->children().size(), 1u);
  const auto gems = db()["playerInfo"]["gem"].n(),
             bombs = db()["playerInfo"]["rts"]["items"]["bomb2"]["own"].n();
  i()->battlefields->chosen.item = "bomb2";
  u()->openOver("rtsBuyItemUI");
  look("buy-item");
  stage->tap("buyBtn");
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems - 10);
  EXPECT_EQ(db()["playerInfo"]["rts"]["items"]["bomb2"]["own"].n(), bombs + 1);
}

// Slow motion, alert and trembling end with the strike, and with the map.
TEST_F(OnTheMap, AStrikeLeavesNothingBehind) {
  playAs("emperor");
  enter();
  const auto parent = stage->find("skillParent"), eye = stage->find("mapCamera");
  const auto strike = [&](const char* weapon) {
    engine::make("RTS/RTSSkill", *parent)->get<Strike>()->begin({0, 180, 0}, weapon);
  };
  const auto rests = eye->position();
  for (const char* weapon : {"bomb1", "bigBomb2", "bio3", "nuke4"}) {
    strike(weapon);
    stage->step(50);
    picture(std::string("strike-flies-") + weapon);
    stage->step(60);
    picture(std::string("strike-") + weapon);
    stage->step(800);
    EXPECT_EQ(parent->children().size(), 0u) << weapon;
    EXPECT_LT((eye->position() - rests).length(), 0.001f);
  }
  strike("nuke5");
  for (int k = 0; k < 300 && engine::gameClock().scale() == 1; ++k) stage->step();
  picture("strike-nuke");
  EXPECT_LT(engine::gameClock().scale(), 1);
  u()->view->leave();
  stage->step(20);
  EXPECT_EQ(engine::gameClock().scale(), 1);
  EXPECT_EQ(parent->children().size(), 0u);
}

// The battlefields stand side by side; a player moves on for gems, and his army comes home first.
TEST_F(OnTheMap, MovesOnToAnotherBattlefield) {
  playAs("emperor");
  u()->open("rtsEntranceUI");
  until([&] { return i()->battlefields->hasList(); });
  look("battlefields");
  enter();
  const auto before = i()->battlefields->activeUAID();
  const auto gems = db()["playerInfo"]["gem"].n();
  send("rally1", 300);
  send("c04", 100);
  auto army = at("camp");
  for (const auto& place : i()->battlefields->active()["cities"].keys()) army += at(place);
  for (const auto& [id, march] : i()->marches->underWay())
    if (march.whose == Marches::Whose::player)
      for (const auto& [name, unit] : march.record["units"]) army += unit["own"].n();
  u()->open("rtsRematchUI");
  look("rematch");
  EXPECT_TRUE(i()->battlefields->rematch(true));
  until([&] { return !i()->r->isAwaited("rtsRematchArena"); });
  until([&] { return !u()->view->isMap() && !u()->view->isChanging(); });
  EXPECT_FALSE(i()->battlefields->isJoined(before));
  EXPECT_LT(db()["playerInfo"]["gem"].n(), gems);
  heartbeat();
  until([&] { return at("camp") == army; });
}

// Those that open soon show until when; one that opens while he looks is there.
TEST_F(OnTheMap, BattlefieldsOpenWhileHeLooks) {
  playAs("captain");
  u()->open("rtsEntranceUI");
  until([&] { return i()->battlefields->hasList(); });
  stage->step(3);
  const auto rows = [&](const char* list) { return stage->find(list)->below().size(); };
  const auto open = rows("arenaList");
  EXPECT_EQ(rows("countdownList"), 2u);
  for (size_t opened : {1, 2}) {
    pass(3601);
    until([&] { return rows("arenaList") == open + opened; });
  }
  EXPECT_FALSE(i()->battlefields->opening().Count());
  look("all battlefields");
}

// Whoever finds no room there has his fee back, and reads why.
TEST_F(OnTheMap, AFullBattlefieldTakesNothing) {
  server.stop();
  const auto file = folder.path / "world/arenas.json";
  auto fields = XSONObject::Parse((std::stringstream() << std::ifstream(file).rdbuf()).str());
  for (const auto& [uaid, field] : fields)
    if (auto room = field["room"]; room.HasField("maxCount"))
      room.SetField("maxCount", room["playerCount"].n());
  std::ofstream(file) << fields.ToString();
  server.start();

  playAs("emperor");
  i()->battlefields->getRTSInitData();
  until([&] { return i()->battlefields->hasList(); });
  XSONObject full;
  for (const auto& [unused, field] : i()->battlefields->list())
    if (field.HasField("maxCount")) full = field;
  ASSERT_TRUE(full.exists());
  const auto paid = [&] {
    std::vector<int64_t> all;
    for (const auto& [path, price] : i()->battlefields->entryCost(full))
      all.push_back(memberIfThere(db(), path).n());
    return all;
  };
  const auto before = paid();
  EXPECT_TRUE(i()->battlefields->join(full));
  EXPECT_LT(paid()[1], before[1]);
  until([&] { return u()->toasts->shown(); });
  EXPECT_EQ(u()->toasts->shown()->text, i()->lng->getLocalizedText("ArenaFull"));
  EXPECT_GE(paid(), before);
  EXPECT_FALSE(u()->view->isMap());
}

// A battlefield for friends: who opens it pays like everybody, and nobody has two. Whoever knows its word
// reads what it asks, pays and is there; with another word he keeps what he has.
TEST_F(OnTheMap, OpensABattlefieldForFriends) {
  playAs("emperor");
  until([&] { return i()->rtsX->isConnected; });
  const auto wishes = BSONObject::obj({{"name", "Friends"},
                                       {"roomWord", "lotus"},
                                       {"honorMin", 1},
                                       {"honorMax", 9999},
                                       {"vipLv", 1},
                                       {"money", 10'000},
                                       {"material", 10'000},
                                       {"civilizationRes", 10'000}});
  const auto money = db()["playerInfo"]["money"]["curPoints"].n();
  EXPECT_TRUE(i()->battlefields->found(wishes));
  until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
  EXPECT_LT(db()["playerInfo"]["money"]["curPoints"].n(), money);
  u()->view->leave();
  until([&] { return !u()->view->isMap() && !u()->view->isChanging(); });
  const auto left = db()["playerInfo"]["material"]["curPoints"].n();
  i()->battlefields->found(wishes);
  until([&] { return !i()->r->isAwaited("createRTSArena"); });
  EXPECT_GE(db()["playerInfo"]["material"]["curPoints"].n(), left);
  i()->battlefields->askForList();
  until([&] { return !i()->r->isAwaited("initRTSData"); });

  useMachine("another");
  playAs("captain");
  i()->battlefields->getRTSInitData();
  until([&] { return i()->battlefields->hasList(); });
  std::string room;
  for (const auto& [unused, field] : i()->battlefields->list())
    if (field.HasField("founder")) room = field["uaid"].str();
  const auto material = [&] { return db()["playerInfo"]["material"]["curPoints"].n(); };
  const auto before = material();
  for (const std::string word : {"rose", "lotus"}) {
    i()->battlefields->chosen.uaid = room;
    u()->open("rtsLobbyUI");
    look("lobby");
    EXPECT_EQ(stage->find("rtsLobbyUI/playerList")->below().size(), 1u);
    EXPECT_EQ(stage->find("rtsLobbyUI/playerList")->below()[0]->find("broName")->get<Text>()->text(),
              db()["brotherhood"]["brotherhoodName"].str());  // he is a brother
    stage->type("rtsLobbyUI/roomWord", word);
    stage->tap("rtsLobbyUI/joinBtn");
    until([&] { return !i()->r->isAwaited("joinRTSArena"); });
    stage->step(3);
    EXPECT_EQ(i()->battlefields->isJoined(room), word == "lotus");
    EXPECT_EQ(material() < before, word == "lotus");
  }
  until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
}

}  // namespace
}  // namespace game
