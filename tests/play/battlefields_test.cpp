#include <fstream>
#include <sstream>

#include "data/member_at.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/device.h"
#include "rules/units.h"
#include "tests/play/on_the_map.h"
#include "tests/server/test_client.h"
#include "ui/cover.h"
#include "ui/entry_tile.h"
#include "ui/popups.h"
#include "ui/toasts.h"

namespace game {
namespace {

// A player with too little honour can't join; joining takes exactly the price.
TEST_F(OnTheMap, JoiningABattlefieldHasItsPrice) {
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
  const auto cost = i()->battlefields->entryCost(wanted);
  const auto before = honor(), price = -cost[0].second;
  EXPECT_GT(price, 0);
  EXPECT_EQ(cost[1].second, 10 * cost[3].second);  // knowledge is worth ten times as much as money
  const auto canJoin = [&](int64_t honour) {
    db()["battles"]["gloryMedals"].SetNumber(honour);
    stage->step();
    return stage->find("rtsJoinConfirmUI/joinBtn")->get<Button>()->usable();
  };
  untilAnswered();  // an answer would reset the honour set below
  until([&] { return !i()->r->isAwaited("initRTSData"); });
  EXPECT_FALSE(canJoin(price - 1));
  EXPECT_TRUE(canJoin(before));
  stage->tap("rtsJoinConfirmUI/joinBtn");
  until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
  until([&] { return i()->sync->allowHeartbeat() && honor() == before - price; });
  EXPECT_TRUE(i()->battlefields->isJoined(wanted["uaid"].str()));
}

// Since the list was loaded, the end of a war has moved the player's army on to the battlefield of the world.
TEST_F(OnTheMap, JoiningIsFreeWhenAWarHasMovedTheArmyThere) {
  playAs("captain");
  TestClient president(server);
  president.login("emperor", "secret");
  president.ask("BrotherhoodRandomMatch");
  heartbeat();
  i()->battlefields->getRTSInitData();
  until([&] { return i()->battlefields->hasList() && i()->rtsX->isConnected; });
  const auto world = i()->battlefields->list()[0];
  XSONObject war;
  for (const auto& [unused, field] : i()->battlefields->list())
    if (field["arenaType"].str() == "BroWar") war = field;
  i()->battlefields->join(war);
  until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
  send("rally1", 300);
  db()["units"]["heavyInfantry"]["own"].IncNumber(db()["playerInfo"]["maxPopulation"].n() -
                                                  i()->units->updateCurrentPopulation());
  i()->sync->setUnits();
  heartbeat();
  u()->view->leave();
  until([&] { return !u()->view->isMap() && !u()->view->isChanging(); });
  server.advance(25 * 3'600'000);
  const auto honour = [this] { return onServer()["battles"]["gloryMedals"].n(); };
  const auto before = honour();
  const auto choose = [this](const XSONObject& field) {
    i()->battlefields->chosen.uaid = field["uaid"].str();
    u()->openOver("rtsJoinConfirmUI");
    stage->step(10);
  };
  choose(war);
  until([&] { return !stage->find("rtsJoinConfirmUI")->isVisible(); });
  AnswerToken held;  // delays the next answers, as a slow connection does
  i()->r->answers.on("held", [&](BSONObject, AnswerToken token) { held = std::move(token); });
  i()->r->answers.add("held", BSONObject::obj());
  until([&] { return held != nullptr; });
  choose(world);
  EXPECT_FALSE(stage->find("rtsJoinConfirmUI/joinBtn")->get<Button>()->usable());
  held.reset();
  tapWhenUsable("rtsJoinConfirmUI/joinBtn");
  until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
  heartbeat();
  EXPECT_EQ(honour(), before);
  EXPECT_EQ(at("rally1"), 300);
}

// The player closes the game while the join awaits its answer: they have joined, and the honour is paid, too.
TEST_F(OnTheMap, JoiningIsPaidThoughTheGameIsClosed) {
  playAs("captain");
  i()->battlefields->getRTSInitData();
  until([&] { return i()->battlefields->hasList(); });
  const auto wanted = i()->battlefields->list()[0];
  const auto honour = [this] { return onServer()["battles"]["gloryMedals"].n(); };
  const auto before = honour(), price = -i()->battlefields->entryCost(wanted)[0].second;
  ASSERT_TRUE(i()->battlefields->join(wanted));
  engine::device().closeAsked();
  until([] { return engine::device().quitting(); });
  EXPECT_EQ(honour(), before - price);
}

// The game is killed before the answer to the join. In its next run the answer comes while the player waits
// for something else.
TEST_F(OnTheMap, AJoinFromBeforeARestartDoesNotOpenTheMap) {
  playAs("captain");
  i()->battlefields->getRTSInitData();
  until([&] { return i()->battlefields->hasList(); });
  const auto wanted = i()->battlefields->list()[0];
  i()->r->xioServer.port = 1;  // a port without a server
  ASSERT_TRUE(i()->battlefields->join(wanted));
  stage->step();
  i()->d->finishSaves();
  restartGame();
  u()->wait->begin(60);
  until([&] { return i()->battlefields->isJoined(wanted["uaid"].str()); });
  u()->wait->stop();
  stage->step(10);
  EXPECT_FALSE(u()->view->isMap());
}

TEST_F(OnTheMap, WorldMapAndWorldWarNeedAHigherPalace) {
  playAs("settler");
  stage->tap("BtnBattle");
  stage->step(3);
  for (const std::string way : {"worldMap", "worldWar"})
    EXPECT_TRUE(stage->find("battleEntranceUI/" + way)->get<EntryTile>()->cover->isVisible()) << way;
}

// A player may move on to another battlefield for gems; the army comes home first.
TEST_F(OnTheMap, APlayerMovesOnToAnotherBattlefield) {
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

// The old map's request is refused when the player is already on the next battlefield, whose map must stay
// open.
TEST_F(OnTheMap, ALateRefusalDoesNotCloseTheNextBattlefield) {
  playAs("emperor");
  pass(3601);
  enter();
  std::string next;
  for (const auto& [none, field] : i()->battlefields->list())
    if (field["arenaType"].str() == "World" && !i()->battlefields->isJoined(field["uaid"].str()))
      next = field["uaid"].str();
  EXPECT_TRUE(i()->battlefields->rematch(false));
  until([&] { return i()->battlefields->isJoined(next); });
  i()->battlefields->renew();
  i()->battlefields->enter(next);
  until([&] { return !i()->r->isAwaited("getRTSArenaStandardData"); });
  stage->step(10);
  EXPECT_TRUE(u()->view->isMap());
}

// A player who has joined a battlefield of the world and a match.
class OnTwoBattlefields : public OnTheMap {
 protected:
  void joinBoth() {
    playAs("emperor");
    untilListed();
    for (const auto& [none, field] : i()->battlefields->list())
      if (const auto kind = field["arenaType"].str(); kind == "World" || kind == "Match") {
        const auto uaid = field["uaid"].str();
        if (!i()->battlefields->isJoined(uaid)) i()->battlefields->join(field);
        until([&] { return i()->battlefields->isJoined(uaid) && !u()->wait->isWaiting(); });
        fields.push_back(uaid);
      }
    ASSERT_EQ(fields.size(), 2u);
  }
  void untilListed() {
    i()->battlefields->getRTSInitData();
    until([&] { return i()->battlefields->hasList() && i()->rtsX->isConnected; });
  }
  void go(const std::string& uaid) {  // by way of the city
    u()->view->leave();
    until([&] { return !u()->view->isMap() && !u()->view->isChanging(); });
    i()->battlefields->enter(uaid);
    until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
  }

  std::vector<std::string> fields;
};

// The old map is still being reloaded when the player chooses another battlefield.
TEST_F(OnTwoBattlefields, TheChosenOneOpensThoughTheOtherIsBeingReloaded) {
  joinBoth();
  heartbeat();
  restartGame();  // both maps have to be loaded again
  untilListed();
  go(fields[0]);
  i()->battlefields->renew();
  u()->view->leave();
  i()->battlefields->enter(fields[1]);
  until([&] { return !i()->r->isAwaited("getRTSArenaStandardData"); });
  stage->step(20);
  EXPECT_TRUE(u()->view->isMap());
  EXPECT_EQ(i()->battlefields->activeUAID(), fields[1]);
}

// The camp has room for 100 soldiers when the player moves on from both, one right after the other: soldiers
// without room go along.
TEST_F(OnTwoBattlefields, NobodyIsSentHomeToAFullCamp) {
  joinBoth();
  for (const auto& uaid : fields) {
    go(uaid);
    send("rally1", 300);
  }

  const auto population = [&] { return i()->units->updateCurrentPopulation(); };
  const auto most = db()["playerInfo"]["maxPopulation"].n();
  db()["units"]["heavyInfantry"]["own"].IncNumber(most - population() - 100);
  i()->sync->setUnits();
  heartbeat();
  for (const auto& uaid : fields) {
    go(uaid);
    EXPECT_TRUE(i()->battlefields->rematch(false));
    until([&] { return !i()->battlefields->isJoined(uaid) && !u()->view->isChanging(); });
  }
  heartbeat();
  heartbeat();
  EXPECT_LE(population(), most);
  EXPECT_GT(population(), most - 5);
}

// Battlefields that open soon have a countdown, and appear in the open list when it ends.
TEST_F(OnTheMap, BattlefieldsThatOpenAppearInTheList) {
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

// The player gets the fee back and reads that the battlefield is full.
TEST_F(OnTheMap, AFullBattlefieldRefundsTheFee) {
  server.stop();
  const auto file = folder.path / "world/arenas.json";
  auto fields = XSONObject::Parse((std::stringstream() << std::ifstream(file).rdbuf()).str());
  for (const auto& [uaid, field] : fields)
    if (auto room = field["room"]; room.HasField("maxCount"))
      room.SetField("maxCount", room["playerCount"].n());
  std::ofstream(file) << fields.ToString();
  restartServer();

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

// A battlefield for friends: its founder pays the fee, too, is told which numbers are out of range, and can
// have only one. Friends need the password to join; with a wrong one they pay nothing.
TEST_F(OnTheMap, APlayerOpensABattlefieldForFriends) {
  playAs("emperor");
  until([&] { return i()->rtsX->isConnected; });
  const auto said = [&](std::string_view key, std::initializer_list<std::string> values = {}) {
    until([&] { return u()->toasts->shown(); });
    EXPECT_EQ(u()->toasts->shown()->text, i()->lng->getLocalizedText(key, values));
    until([&] { return !u()->toasts->shown(); });
  };
  const auto create = [&] { stage->tap("rtsCreateUI/createBtn"); };
  u()->open("rtsCreateUI");
  stage->step();
  stage->type("nameInput", "Friends");
  stage->type("passwordInput", "lotus");
  const struct {
    const char *field, *typed, *hint, *possible;
  } slips[] = {{"honorMaxInput", "10000", "OwnArenaMost", "9,999"},
               {"vipInput", "", "OwnArenaLeast", "1"},
               {"moneyInput", "5000", "OwnArenaLeast", "10,000"}};
  for (const auto& slip : slips) {
    stage->type(slip.field, slip.typed);
    create();
    said(slip.hint, {slip.possible});
    EXPECT_EQ(getNumberText(std::stoll(stage->text(slip.field))), slip.possible);
  }
  stage->type("honorMinInput", "200");
  stage->type("honorMaxInput", "100");
  create();
  said("OwnArenaLeast", {"200"});
  stage->type("honorMaxInput", "9000");
  stage->type("materialInput", "4000000000");  // more than anybody has
  stage->step();
  look("create");
  EXPECT_FALSE(stage->find("rtsCreateUI/createBtn")->get<Button>()->usable());
  stage->type("materialInput", "10000");
  stage->step();
  const auto material = [&] { return db()["playerInfo"]["material"]["curPoints"].n(); };
  const auto whole = material();
  create();
  until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
  look("own battlefield");
  EXPECT_EQ(stage->text("fieldName"), "Friends");
  EXPECT_LT(material(), whole);
  u()->view->leave();
  until([&] { return !u()->view->isMap() && !u()->view->isChanging(); });
  const auto left = material();
  u()->open("rtsCreateUI");
  stage->step();
  create();
  said("SecondRoom");
  EXPECT_TRUE(u()->popups->isOpen("rtsCreateUI"));
  EXPECT_GE(material(), left);
  i()->battlefields->askForList();
  until([&] { return !i()->r->isAwaited("initRTSData"); });

  useMachine("another");
  playAs("captain");
  i()->battlefields->getRTSInitData();
  until([&] { return i()->battlefields->hasList(); });
  std::string room;
  for (const auto& [unused, field] : i()->battlefields->list())
    if (field.HasField("founder")) room = field["uaid"].str();
  const auto before = material();
  i()->battlefields->chosen.uaid = room;
  u()->open("rtsLobbyUI");
  for (const std::string word : {"rose", "lotus"}) {
    look("lobby");
    EXPECT_EQ(stage->find("rtsLobbyUI/playerList")->below().size(), 1u);
    EXPECT_EQ(stage->find("rtsLobbyUI/playerList")->below()[0]->find("broName")->get<Text>()->text(),
              db()["brotherhood"]["brotherhoodName"].str());  // the founder is in the same brotherhood
    stage->type("rtsLobbyUI/roomWord", word);
    stage->tap("rtsLobbyUI/joinBtn");
    until([&] { return !i()->r->isAwaited("joinRTSArena"); });
    stage->step(3);
    EXPECT_EQ(i()->battlefields->isJoined(room), word == "lotus");
    EXPECT_EQ(material() < before, word == "lotus");
  }
  until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
}

// Since the list was loaded, the founder has left the battlefield, which closes with its last player.
TEST_F(OnTheMap, TheLobbyOfAClosedBattlefieldCloses) {
  playAs("captain");
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  auto wishes = XSONObject::obj(
      {{"name", "Friends"}, {"roomWord", ""}, {"honorMin", 1}, {"honorMax", 9999}, {"vipLv", 1}});
  for (const char* fee : {"money", "material", "civilizationRes"}) wishes.SetField(fee, 10'000);
  const auto own = emperor.operate("", "createArena", wishes)["activeArenaData"]["ctl"]["uaid"].str();
  u()->open("rtsEntranceUI");
  until([&] { return i()->battlefields->listed(own).exists() && !i()->r->isAwaited("initRTSData"); });
  emperor.operate(own, "rematchArena", XSONObject::obj({{"currentUAID", own}}));

  i()->battlefields->chosen.uaid = own;
  u()->openOver("rtsLobbyUI");
  until([&] { return !i()->r->isAwaited("initRTSData"); });
  stage->step(2);
  EXPECT_EQ(u()->popups->top()->name(), "rtsEntranceUI");
}

}  // namespace
}  // namespace game
