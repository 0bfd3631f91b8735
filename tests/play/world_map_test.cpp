#include "data/durations.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/scene.h"
#include "rules/attack.h"
#include "rules/bro_war.h"
#include "rules/buff_manager.h"
#include "rules/opponents.h"
#include "rules/reports.h"
#include "tests/play/on_the_map.h"
#include "texts/battle_texts.h"
#include "ui/popups.h"
#include "ui/rows.h"
#include "worldmap/rts_location.h"
#include "worldmap/rts_march.h"
#include "worldmap/strike.h"

namespace game {
namespace {

TEST_F(OnTheMap, PlacesAreShownAtEachZoomAndChosenByATap) {
  playAs("emperor");
  enter();
  for (const auto& key : i()->battlefields->active()["cities"].keys())
    EXPECT_TRUE(thingOf<RTSLocation>(stage->find("cityList"), key)->isVisible()) << key;
  look("map-middle");
  EXPECT_EQ(thingOf<RTSLocation>(stage->find("cityList"), "c06")->occuName->text(), "Nobody holds it");
  const auto eye = stage->find("mapCamera")->get<engine::Camera>();
  eye->setHalfHeight(700);  // the signs of the bonuses are hidden
  look("map-without-signs");
  for (const auto& place : stage->find("cityList")->children())
    if (const auto location = place->maybe<RTSLocation>()) {
      EXPECT_NEAR(location->bonusInfo->object().position().x, place->position().x, 1) << location->id;
    }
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
  u()->close();
  stage->step(2);
  EXPECT_FALSE(stage->find("mapDrawer/buttons")->isOn());
}

// A battlefield may be called after its founder, who may also hold its crown.
TEST_F(OnTheMap, TheQuitButtonIsInReachWhateverTheNames) {
  playAs("emperor");
  enter();
  auto control = i()->battlefields->active()["ctl"];
  for (const char* name : {"name", "winnerName"})
    control.SetField(name, "龍騎兵團長官之第一勇士英雄大將軍王爺");
  control.SetField("winnerNation", "CN");
  control.SetField("winnerHoldSince", i()->d->serverTime);
  control.SetField("winnerHoldTotal", hourMs);
  showLanguage("RU");  // the longest words
  stage->step(3);
  stage->tap("BtnQuit");
  until([&] { return !u()->view->isMap(); });
}

// Also at the edge of the land, and from far away, the buttons around a place can be tapped.
TEST_F(OnTheMap, EachPlaceHasItsButtonsInReach) {
  playAs("emperor");
  enter();
  const auto eye = stage->find("mapCamera")->get<engine::Camera>();
  for (float view : {375.0f, 600.0f, 1024.0f})
    for (const auto& key : i()->battlefields->active()["cities"].keys()) {
      eye->setHalfHeight(view);
      stage->step();
      i()->battlefields->chosen.channel = "way-c06";  // of an earlier march to the castle
      thingOf<RTSLocation>(stage->find("cityList"), key)->clicked({});
      stage->step();
      const bool isRally = Battlefields::isRally(key);
      if (isRally) picture("rally");
      for (const std::string button :
           {isRally ? "rallyDeployBtn" : "deployBtn", isRally ? "" : "bombBtn", "infoBtn"}) {
        if (button.empty()) continue;
        SCOPED_TRACE(key + " " + button + " " + std::to_string(view));
        i()->battlefields->chosen.place = key;  // closing the last screen has cleared it
        stage->step();
        stage->tap(button + "/button");
        stage->step(2);
        EXPECT_TRUE(u()->popups->isOpen());
        if (button == "rallyDeployBtn") {
          EXPECT_EQ(stage->text("destinationCity"), "March: Rally point 1");
          EXPECT_EQ(i()->battlefields->chosen.channel, "normal");
        }
        u()->popups->closeAll();
        stage->step(2);
      }
    }
}

// Whatever the player taps while city and map replace each other, one of them is completely on show in the
// end.
TEST_F(OnTheMap, TheLastChoiceBetweenCityAndMapCounts) {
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

TEST_F(OnTheMap, TheResultOfARaidIsShownOnTheMapToo) {
  playAs("emperor");
  i()->opponents->findMatch();
  until([&] { return !u()->wait->isWaiting(); });
  ASSERT_TRUE(i()->attack->attack());
  until([&] { return i()->attack->canBattle(); });
  enter();
  pass(11);
  const auto reports = i()->reports->all(Reports::attacks);
  untilToast(u()->battleTexts->getAttackNews(reports[reports.Count() - 1]));
}

// The server repeats what the player's places have yielded until it hears that the client has booked it.
TEST_F(OnTheMap, YieldsAreBookedOnceHoweverTheGameEnds) {
  playAs("emperor");
  enter();
  send("c10", 500);
  arrive("c10", "emperor");
  until([&] { return i()->battlefields->isOurs("c10"); });
  const auto gems = [&] { return db()["playerInfo"]["gem"].n(); };
  const auto collect = [&] {
    heartbeat();
    u()->view->leave();
    until([&] { return !u()->view->isMap() && !u()->view->isChanging(); });
    pass(3 * 3600);
    const auto before = gems();
    enter();
    until([&] { return gems() == before + 3; });
    return gems();
  };
  const auto once = collect();
  restartGame();  // it was killed before the next heartbeat
  enter();
  EXPECT_EQ(gems(), once);

  const auto twice = collect();
  useMachine("tablet");  // the tablet goes on without that yield
  playAs("emperor");
  EXPECT_EQ(gems(), once);
  enter();
  until([&] { return gems() == twice; });
  heartbeat();
  u()->view->leave();
  enter();
  stage->step(20);
  EXPECT_EQ(gems(), twice);
}

// The server forgets which battlefield a client shows when the connection drops, and the session when it is
// restarted.
TEST_F(OnTheMap, TheMapIsUpdatedAgainAfterAReconnect) {
  playAs("emperor");
  enter();
  const auto version = [&] { return i()->battlefields->active()["player"]["privateVersion"].n(); };
  const auto expectMapUpdate = [&] {
    until([&] { return i()->rtsX->isConnected; });
    const auto before = version();
    pass(61);  // in which the player's places yield something
    until([&] { return version() > before; });
  };
  i()->rtsX->closeConnection();
  expectMapUpdate();
  server.stop();
  restartServer();
  expectMapUpdate();
}

// The machine has slept for three days, with the map open.
TEST_F(OnTheMap, AfterASleepTheMapShowsTheArmiesOfToday) {
  playAs("emperor");
  enter();
  send("rally1", 900);
  send("c04", 300);
  constexpr int64_t days = 3 * 24 * 3600;
  server.advance(days * 1000);
  engine::gameClock().noteSleep(days);
  int frames = 0;
  until([&] { return ++frames, at("c04") == 300; });
  EXPECT_LT(frames, 600);
}

// While the machine slept, the war of the player's brotherhood has ended, and its battlefield with it.
TEST_F(OnTheMap, TheArmyIsAtHomeWhenAWarHasEndedDuringASleep) {
  playAs("emperor");
  i()->broWar->startWar();
  until([&] { return i()->broWar->isBrotherhoodInWar(); });
  i()->battlefields->getRTSInitData();
  until([&] { return i()->battlefields->hasList() && i()->rtsX->isConnected; });
  for (const auto& [unused, field] : i()->battlefields->list())
    if (field["arenaType"].str() == "BroWar") i()->battlefields->join(field);
  until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
  const auto before = at("camp");
  send("rally1", 300);
  constexpr int64_t day = 26 * 3600;
  server.advance(day * 1000);
  engine::gameClock().noteSleep(day);
  until([&] { return !u()->view->isMap() && at("camp") == before; });
}

TEST_F(OnTheMap, AKingAppointsACourt) {
  playAs("emperor");
  enter();
  const auto throne = [&] { return i()->thrones->throne("World"); };
  until([&] { return throne().exists(); });
  stage->tap("drawerBtn");
  stage->tap("throneBtn/button");
  look("throne");
  EXPECT_EQ(stage->text("kingUI/playerName"), throne()["positions"]["king"]["username"].str());
  i()->thrones->chosen.position = "general";
  u()->openOver("throneCandidatesUI");
  look("candidates");
  const auto uuid = throne()["candidates"][0]["uuid"].str();
  i()->thrones->appoint("nobody");  // the server refuses, and the position stays vacant
  until([&] { return !u()->wait->isWaiting(); });
  EXPECT_FALSE(throne()["positions"]["general"]["username"].exists());
  i()->thrones->appoint(uuid);
  until([&] { return !u()->wait->isWaiting(); });
  EXPECT_EQ(throne()["positions"]["general"]["uuid"].str(), uuid);
  u()->close();
  const auto longest = BSONObject::obj(
      {{"brotherhoodName", "龍騎兵團長官之第一勇士英雄大將100"}, {"brotherhoodIcon", "bro1"}});
  throne()["positions"]["general"].SetField("brotherhood", longest);
  look("court");
  u()->close();
  throne()["positions"]["king"].SetField("username", "who was king yesterday");
  u()->open("throneUI");
  until([&] { return throne()["positions"]["king"]["username"].str() == i()->d->username; });
  i()->thrones->chosen.throne = "own";
  look("throne-own");

  const auto gifts = db()["gameSettings"]["RTSPositions"].clone();
  db()["gameSettings"].RemoveField("RTSPositions");  // some worlds don't say what positions give
  i()->bm->refresh();
  i()->thrones->chosen.throne = "World";
  stage->step(2);
  EXPECT_EQ(stage->text("kingUI/playerName"), i()->d->username);
  db()["gameSettings"].SetField("RTSPositions", gifts);
}

TEST_F(OnTheMap, AThroneChosenWhileAnotherLoadsIsShownSoon) {
  playAs("captain");
  u()->open("throneUI");
  stage->step();
  i()->thrones->askFor("World");  // its answer is still awaited
  i()->thrones->chosen.throne = "DE";
  const double turned = engine::sceneSeconds();
  until([&] { return i()->thrones->throne("DE").exists(); });
  EXPECT_LT(engine::sceneSeconds() - turned, 5);
}

TEST_F(OnTheMap, RankingsAreShownAfterTheyHaveLoaded) {
  playAs("emperor");
  enter();
  stage->tap("drawerBtn");
  stage->tap("rankBtn/button");
  untilToast(i()->lng->getLocalizedText("DownloadingData"));
  pass(60);
  until([&] { return i()->battlefields->ranks().exists(); });
  stage->tap("rankBtn/button");
  stage->step(3);
  for (const std::string page : {"player", "brotherhood", "nation"}) {
    stage->tap("rtsRankUI/" + page + "Tab");
    look(("ranks-" + page).c_str());
    EXPECT_GE(stage->find("rtsRankUI/" + page + "Page/ranks")->children().size(), 5u) << page;
  }
}

// News runs across the screen and stays in the history. A player's name that looks like a list stays a name.
TEST_F(OnTheMap, NewsAreKept) {
  playAs("emperor");
  enter();
  const auto place = [&](const char* key, const char* who, int64_t ago) {
    const auto player = BSONObject::obj({{"username", who}, {"nation", "US"}});
    auto notice = BSONObject::obj({{"version", 1'000'000},
                                   {"cmd", "notify"},
                                   {"notifyType", "cityNewOwner"},
                                   {"usid", who},
                                   {"cityKey", key},
                                   {"ts", i()->d->serverTime - ago},
                                   {"playerData", player}});
    if (who == i()->d->username) notice.RemoveField("playerData");
    return BSONObject::obj({{"versionsData", BSONObject::arr({notice})}});
  };
  i()->rtsX->answers.add(
      "rtsxPullCallback",
      BSONObject::obj({{"request", "success"},
                       {"syncUAID", i()->battlefields->activeUAID()},
                       {"citiesData", BSONObject::obj({{"c06", place("c06", "[GH]Bob", 9000)},
                                                       {"c07", place("c07", "Ann", 0)},
                                                       {"c08", place("c08", "emperor", 0)}})}}));
  stage->step(5);
  u()->open("rtsHistoryUI");
  look("history");
  const auto rows = stage->find("notificationList")->children();
  ASSERT_EQ(rows.size(), 3u);
  EXPECT_EQ(rows[0]->find("msgSender")->get<Text>()->text(), "[GH]Bob");  // in the order of the answer
  EXPECT_NE(rows[2]->find("msgContent")->get<Text>()->text().find("emperor"), std::string::npos);
  const auto gems = db()["playerInfo"]["gem"].n(),
             bombs = db()["playerInfo"]["rts"]["items"]["bomb2"]["own"].n();
  i()->battlefields->chosen.item = "bomb2";
  u()->openOver("rtsBuyItemUI");
  look("buy-item");
  stage->tap("buyBtn");
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems - 10);
  EXPECT_EQ(db()["playerInfo"]["rts"]["items"]["bomb2"]["own"].n(), bombs + 1);
}

// A server may send the marches of others as a list, without keys.
TEST_F(OnTheMap, EachMarchOfOthersIsShownOnce) {
  playAs("emperor");
  enter();
  const auto march = [this](const char* umid) {
    return BSONObject::obj({{"umid", umid},
                            {"sourceCity", "c03"},
                            {"startTime", i()->d->serverTime},
                            {"channelMarchEnd", i()->d->serverTime + minuteMs}});
  };
  i()->battlefields->place("c07").SetField("recentMarches", BSONObject::arr({march("m1"), march("m2")}));
  stage->step(3);
  std::multiset<std::string> shown;
  for (const auto& one : stage->find("marchUI")->children()) shown.insert(one->get<RTSMarch>()->id);
  EXPECT_EQ(shown.count("m1") + shown.count("m2"), 2u);
  EXPECT_EQ(shown.count(""), 0u);
}

// A server may leave out what a place doesn't have, or send it empty.
TEST_F(OnTheMap, PlacesNeedOnlyTheDataThatTheyHave) {
  playAs("emperor");
  enter();
  i()->battlefields->place("c04").RemoveField("ownerInfo");
  auto owner = BSONObject::obj({{"uuid", "u1"},
                                {"username", "Ann"},
                                {"nation", "US"},
                                {"ubid", ""},
                                {"brotherhood", BSONObject::obj()},
                                {"occupiedSince", i()->d->serverTime}});
  i()->battlefields->place("c07").SetField("ownerInfo", owner);
  i()->battlefields->chosen.place = "c07";
  u()->open("rtsLocationUI");
  stage->step(3);
  EXPECT_EQ(stage->text("ownerName") + ", " + stage->text("ownerBroName"), "Ann, - -");
  owner.SetField("username", "Bob");
  owner.SetField("ubid", "b1");
  owner.RemoveField("brotherhood");
  stage->step();
  EXPECT_EQ(stage->text("ownerName") + ", " + stage->text("ownerBroName"), "Bob, - -");
  EXPECT_TRUE(thingOf<RTSLocation>(stage->find("cityList"), "c04")->isVisible());
  u()->close();

  // No army of the player has been at the target yet. Until the map's next data, the order's answer must do.
  send("rally1", 10);
  i()->battlefields->link.hide();
  auto own = i()->battlefields->active()["player"]["cities"];
  own.RemoveField("c12");
  ASSERT_TRUE(i()->marches->deploy("rally1", "c12", {{i()->marches->troopsAt("rally1").keyAt(0), 4}}));
  until([&] { return !u()->wait->isWaiting(); });
  EXPECT_EQ(at("rally1"), 6);
  EXPECT_EQ(own["c12"]["marchData"].Count(), 1);
  own["rally1"].RemoveField("deployData");
  ASSERT_TRUE(i()->marches->deploy("camp", "rally1", {{"cavalry", 10}}));
  until([&] { return !u()->wait->isWaiting(); });
  EXPECT_EQ(at("rally1"), 10);
}

// Slow motion, alert and shaking end with the strike, or when the map closes.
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

}  // namespace
}  // namespace game
