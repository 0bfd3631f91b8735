#include <set>

#include "data/unit_types.h"
#include "server_test.h"

namespace game {
namespace {

constexpr int64_t window = hour, march = 30'000;

// `emperor` holds one of the cities; `captain` is in the same brotherhood.
class CitiesTest : public ServerTest {
 protected:
  CitiesTest() {
    emperor.login("emperor", "secret");
    captain.login("captain", "secret");
  }

  XSONObject cities() {
    return emperor.ask("GetCitiesData", obj({{"query", obj()}}))["citiesData"]["majorCitiesData"];
  }
  std::string citiesOf(const std::string& name) {
    std::string held;
    for (const auto& [ucid, city] : cities())
      if (city["ownerInfo3"]["username"].str("") == name) held += ucid;
    return held;
  }
  // Waits until a city's next window has begun, and the first attackers have fought.
  void open(const std::string& ucid) {
    if (cities()[ucid]["pu2"].n() < server.now()) server.advance(window + minute);
    server.advance(cities()[ucid]["pu2"].n() - server.now() + minute);
  }
  XSONObject lastFight(const std::string& ucid) {
    const auto fights = cities()[ucid]["battleHistory"];
    return fights[fights.Count() - 1];
  }
  std::string send(TestClient& who, const std::string& ucid, int men, int illusions = 0) {
    return resultOf(
        who.ask("UploadCityBattleDetails3", obj({{"ucid", ucid},
                                                 {"type", "player"},
                                                 {"units", obj({{"heavyInfantry", obj({{"own", men}})}})},
                                                 {"deployMulti", illusions}})));
  }

  static int letters(TestClient& who, const char* kind, const std::string& ucid) {
    int count = 0;
    if (const auto news = who.heartbeat()["playerUpdate"]; news["newMsg"].b())
      for (const auto& [none, letter] : news["messages"])
        count += letter["msgType"].str("") == kind && letter["ucid"].str() == ucid;
    return count;
  }

  // Makes these players the holders of a city, as if they had won it.
  void give(const std::string& ucid, const XSONObject& owners) {
    server.stop();
    rewrite("cities.json", [&](const XSONObject& all) { all[ucid].SetField("ownerList3", owners); });
    restartServer();
    for (const auto& [who, name] : {std::pair(&emperor, "emperor"), {&captain, "captain"}}) {
      *who = TestClient(server);
      who->login(name, "secret");
    }
  }

  // Subtracts soldiers from the camp, as clients do when they have sent them.
  void takeFromCamp(TestClient& who, int64_t men) {
    auto units = server.player(who.username)["units"];
    units["heavyInfantry"]["own"].IncNumber(-men);
    who.heartbeat(obj({{"units", units}}));
  }

  TestClient emperor{server}, captain{server};
};

TEST_F(CitiesTest, ACityFallsToItsBestAttacker) {
  const auto ucid = cities().keyAt(7);
  EXPECT_EQ(send(emperor, ucid, 50'000), "failednotAllowed");  // too early
  open(ucid);
  for (int army = 0; army < 4; ++army) EXPECT_EQ(send(emperor, ucid, 50'000), "success");
  server.advance(window - 2 * minute);
  EXPECT_GT(cities()[ucid]["battleHistory"].Count(), 1);  // others attacked, too
  server.advance(2 * minute);
  const auto city = cities()[ucid];
  EXPECT_EQ(city["ownerInfo3"]["username"].str(), "emperor");
  EXPECT_GT(city["pu2"].n(), server.now());
  EXPECT_EQ(letters(captain, "BroCityRewards", ucid), 1);
}

// A high score alone does not win a city.
TEST_F(CitiesTest, ABeatenArmyTakesNoCity) {
  const auto free = [&] {
    for (const auto& [ucid, city] : cities())
      if (city["ownerList3"].Count() == 0 && city["lv"].n() == 5) return ucid;
    return std::string();
  }();
  open(free);
  for (int army = 0; army < 8; ++army) EXPECT_EQ(send(captain, free, 300), "success");  // some armies miss
  server.advance(march);
  EXPECT_GT(cities()[free]["battleScore"][captain.uuid]["score"].n(), 0);
  server.advance(window);
  for (const auto& [none, owner] : cities()[free]["ownerList3"]) EXPECT_NE(owner.str(), captain.uuid);
}

// The strongest computer players leave small cities to others, however much time they have had to take them.
TEST_F(CitiesTest, AMediumPlayerCanTakeASmallCity) {
  server.advance(72 * hour);
  for (const auto& [ucid, city] : cities())
    EXPECT_LE(city["ownerList3"].Count(), 2 * city["lv"].n()) << "a star has two places";
  const auto small = [&] {
    for (const auto& [ucid, city] : cities())
      if (city["lv"].n() == 1) return ucid;
    return std::string();
  }();
  open(small);
  for (int army = 0; army < 8; ++army) EXPECT_EQ(send(captain, small, 1000), "success");  // some armies miss
  server.advance(window);
  int owned = 0;  // the city may have two holders
  for (const auto& [none, owner] : cities()[small]["ownerList3"]) owned += owner.str() == captain.uuid;
  EXPECT_EQ(owned, 1);
}

TEST_F(CitiesTest, SomeCitiesAreOpenAtAnyHour) {
  for (int k = 0; k < 48; ++k) {
    int open = 0;
    for (const auto& [none, city] : cities())
      open += city["pu2"].n() <= server.now() && server.now() <= city["pu2"].n() + window;
    EXPECT_GE(open, 3) << k;
    server.advance(hour);
  }
}

// This world has run with `--short-times` for a while.
TEST_F(CitiesTest, CitiesDoNotAllOpenAtOnceAfterShortTimes) {
  server.stop();
  for (int shortTimes : {100, 1}) {
    Server other({.state = folder.path, .clockRate = 0, .shortTimes = shortTimes});
    other.start();
    other.advance(hour / 4);
  }
  restartServer();
  emperor = TestClient(server);
  emperor.login("emperor", "secret");
  for (int k = 0; k < 24; ++k) {
    int open = 0;
    for (const auto& [none, city] : cities())
      open += city["pu2"].n() <= server.now() && server.now() <= city["pu2"].n() + window;
    EXPECT_GE(open, 3) << k;
    EXPECT_LE(open, 5) << k;
    server.advance(hour);
  }
}

// The game, and the server with it, is closed while the window is open. When the player comes back days
// later, the letter is there and the city still theirs.
TEST_F(CitiesTest, ACitysPrizeWaitsWhileTheServerIsOff) {
  const auto ucid = cities().keyAt(7);
  open(ucid);
  for (int army = 0; army < 4; ++army) EXPECT_EQ(send(emperor, ucid, 50'000), "success");
  server.advance(10 * minute);
  stopServerFor(100 * hour);
  emperor = TestClient(server);
  emperor.login("emperor", "secret");
  EXPECT_EQ(letters(emperor, "CityOccupied", ucid), 1);
  EXPECT_EQ(cities()[ucid]["ownerInfo3"]["username"].str(), "emperor");
}

TEST_F(CitiesTest, TheCityOfALostAccountCanBeConquered) {
  const auto ucid = citiesOf("emperor");
  give(ucid, XSONObject::arr({"gone"}));
  open(ucid);
  for (int army = 0; army < 4; ++army) EXPECT_EQ(send(emperor, ucid, 50'000), "success");
  server.advance(window);
  EXPECT_EQ(citiesOf("emperor"), ucid);
}

// Several players hold a city, but each reader is shown only one of them.
TEST_F(CitiesTest, ASharedCityShowsAHolderOfTheReadersSide) {
  std::string shared, stranger, nation;
  XSONObject owners;
  for (const auto& [ucid, city] : cities())
    if (const auto holder = city["ownerInfo3"];
        holder.HasField("brotherhood") && holder["brotherhood"]["brotherhoodName"].str() != "Golden Horde") {
      shared = ucid;
      stranger = holder["username"].str();
      nation = holder["brotherhoodNation"].str();
      owners = city["ownerList3"];
    }
  owners.Add(emperor.uuid);
  give(shared, owners);
  TestClient guest(server);
  guest.enrollGuest("DE");
  for (const auto& [reader, name] :
       {std::pair(&emperor, std::string("emperor")), {&captain, "emperor"}, {&guest, stranger}}) {
    const auto all = reader->ask("GetCitiesData", obj({{"query", obj()}}))["citiesData"]["majorCitiesData"];
    EXPECT_EQ(all[shared]["ownerInfo3"]["username"].str(), name);
    EXPECT_EQ(all[shared]["ownerInfo3"]["brotherhoodNation"].str(), nation) << "nations are at war for all";
  }
}

TEST_F(CitiesTest, AHolderWhoBeatsOffAttackersKeepsTheCity) {
  const auto ucid = citiesOf("emperor");
  open(ucid);
  const auto since = cities()[ucid]["occupyTime3"].n();
  EXPECT_EQ(send(emperor, ucid, 50'000), "success");  // so that computer players are beaten off, too
  for (int army = 0; army < 8; ++army) EXPECT_EQ(send(captain, ucid, 1000), "success");  // some armies miss
  server.advance(march);
  const auto city = cities()[ucid];
  const auto score = [&](const TestClient& who) { return city["battleScore"][who.uuid]["score"].n(); };
  EXPECT_EQ(lastFight(ucid)["stars"].n(), 0);
  EXPECT_GT(score(captain), 0);
  EXPECT_GT(score(emperor), 0);
  server.advance(window + minute);
  EXPECT_EQ(citiesOf("emperor"), ucid);
  for (const auto& [none, owner] : cities()[ucid]["ownerList3"]) EXPECT_NE(owner.str(), captain.uuid);
  EXPECT_GT(cities()[ucid]["occupyTime3"].n(), since) << "there is something to loot again";
  EXPECT_EQ(letters(captain, "BroCityRewards", ucid), 0) << "only a new city is a gift to all";
}

// Nobody scores against an empty camp, but everybody gets the reward that the ranking announces. A city with
// one star may have two holders. Computer players attack before the captain, but may not keep the city.
TEST_F(CitiesTest, AHolderWithoutSoldiersLosesTheCity) {
  const auto ucid = [&] {
    for (const auto& [id, city] : cities())
      if (city["lv"].n() == 1) return id;
    return std::string();
  }();
  give(ucid, XSONObject::arr({emperor.uuid}));
  auto units = server.player("emperor")["units"].clone();
  for (const auto type : unitTypeNames) units[type].SetField("own", 0);
  emperor.heartbeat(obj({{"units", units}, {"lastServerTime", server.now()}}));
  open(ucid);
  server.advance(window / 2);
  EXPECT_GE(cities()[ucid]["battleScore"].Count(), 2);  // the holder, and one player may raid twice
  EXPECT_EQ(send(captain, ucid, 500), "success");
  server.advance(window / 2 + minute);
  std::set<std::string> owners;
  for (const auto& [none, owner] : cities()[ucid]["ownerList3"]) owners.insert(owner.str());
  EXPECT_TRUE(owners.contains(captain.uuid));
  EXPECT_FALSE(owners.contains(emperor.uuid));
  for (const auto& [who, prize] : {std::pair(&captain, "CityOccupied"), {&emperor, "CityRankRewards"}}) {
    int64_t chests = 0, gems = 0;
    for (const auto& [none, letter] : who->heartbeat()["playerUpdate"]["messages"])
      if (letter["msgType"].str("") == prize && letter["ucid"].str() == ucid) {
        chests += letter["rewards"]["chest"].n(0);
        gems += letter["rewards"]["gem"].n(0);
      }
    EXPECT_EQ(chests, 1) << prize;
    EXPECT_EQ(gems, who == &captain ? 5 : 0) << prize;
  }
}

TEST_F(CitiesTest, SoldiersSentByAHolderDefendBesideTheArmyAtHome) {
  const auto ucid = citiesOf("emperor");
  open(ucid);
  EXPECT_EQ(send(emperor, ucid, 1000, 1), "success");
  takeFromCamp(emperor, 1000);
  EXPECT_EQ(cities()[ucid]["battling"].Count(), 0) << "a holder does not attack their own city";
  EXPECT_EQ(send(captain, ucid, 200), "success");
  server.advance(march);
  const auto home = server.player("emperor")["units"]["heavyInfantry"]["own"].n();
  // Each soldier sent there counts twice, and once more with an illusion.
  const auto defenders = [&] { return lastFight(ucid)["defenderUnits"]["heavyInfantry"]["own"].n(); };
  EXPECT_EQ(defenders(), home + 3000);
  server.advance(window);
  open(ucid);
  EXPECT_EQ(send(captain, ucid, 200), "success");
  server.advance(march);
  EXPECT_LT(defenders(), home + 1000) << "they stay for one day";  // a computer player may defend by then
}

TEST_F(CitiesTest, EachIllusionCountsAsAnotherArmyOfItsSize) {
  const auto ucid = citiesOf("emperor");
  open(ucid);
  EXPECT_EQ(send(captain, ucid, 100, 6), "failedinvalidData");
  TestClient guest(server);
  guest.enrollGuest();
  EXPECT_EQ(send(guest, ucid, 1), "failednotAllowed") << "only members of brotherhoods fight for cities";
  for (const int men : {0, 1'000'000}) EXPECT_EQ(send(captain, ucid, men, 5), "failednotEnough") << men;
  const auto score = [&](int illusions) {
    const auto now = [&] {
      const auto scores = cities()[ucid]["battleScore"];
      return scores.HasField(captain.uuid) ? scores[captain.uuid]["score"].n() : 0;
    };
    const auto before = now();
    for (int army = 0; army < 12; ++army)  // to even out luck
      EXPECT_EQ(send(captain, ucid, 1000, illusions), "success");
    const auto waiting = cities()[ucid]["battling"];
    EXPECT_EQ(waiting[waiting.Count() - 1]["units"]["heavyInfantry"]["own"].n(), 1000)
        << "the army without its illusions";
    server.advance(march);
    return now() - before;
  };
  const auto alone = score(0);
  EXPECT_GT(alone, 0);
  EXPECT_GT(score(5), 2 * alone);
}

TEST_F(CitiesTest, CityBattlesShowAGuestsNewName) {
  TestClient guest(server);
  guest.enrollGuest("DE");
  guest.ask("BrotherhoodRegister", obj({{"brotherhoodName", "Owls"},
                                        {"brotherhoodIcon", "bro3"},
                                        {"brotherhoodNation", "DE"},
                                        {"brotherhoodDesc", ""}}));
  const auto ucid = cities().keyAt(7);
  open(ucid);
  EXPECT_EQ(send(guest, ucid, 20), "success");
  server.advance(march);
  EXPECT_EQ(send(guest, ucid, 20), "success");
  guest.ask("BindAccount", obj({{"username", "Bob"},
                                {"password", "secret2"},
                                {"nation", "JP"},
                                {"latitude", 0},
                                {"longitude", 0}}));
  const auto waiting = cities()[ucid]["battling"];
  for (const auto& shown : {cities()[ucid]["battleScore"][guest.uuid], waiting[waiting.Count() - 1]}) {
    EXPECT_EQ(shown["data"]["username"].str(), "Bob");
    EXPECT_EQ(shown["data"]["nation"].str(), "JP");
    EXPECT_EQ(shown["data"]["brotherhood"]["brotherhoodNation"].str(), "JP") << "Bob leads the brotherhood";
  }
}

TEST_F(CitiesTest, AnArmyOnItsWayOutlivesARestart) {
  const auto ucid = cities().keyAt(7);
  open(ucid);
  send(captain, ucid, 100);
  server.stop();
  restartServer();
  server.advance(march);
  TestClient again(server);
  again.login("captain", "secret");
  const auto ids = obj({{"updateRank", false}, {"requestedCitiesID", XSONObject::arr({ucid})}});
  const auto city =
      again.ask("GetCitiesDataByIDs", obj({{"query", ids}}))["citiesData"]["requestedCitiesData"][ucid];
  EXPECT_TRUE(city["battleScore"].HasField(again.uuid)) << "it has not fought";
}

// A player who stays away finds the city as it was.
TEST_F(CitiesTest, AHumanPlayersCityIsRaidedOnlyWhileTheyPlay) {
  const auto ucid = citiesOf("emperor");
  server.advance(20 * hour);
  const auto fights = [&](bool plays) {
    if (plays) emperor.heartbeat(obj({{"lastServerTime", server.now()}}));
    open(ucid);
    server.advance(window - 2 * minute);
    const auto city = cities()[ucid];
    int today = 0;
    for (const auto& [none, fight] : city["battleHistory"])
      today += fight["validTimestamp"].n() > city["pu2"].n();
    return today;
  };
  EXPECT_EQ(fights(true), 2);
  server.advance(24 * hour);
  EXPECT_EQ(fights(false), 0);
  EXPECT_EQ(citiesOf("emperor"), ucid);
}

// The screen of the world war requests cities every 20 seconds.
TEST_F(CitiesTest, TheAnswerWithAllCitiesStaysSmall) {
  server.advance(240 * hour);
  EXPECT_LT(emperor.ask("GetCitiesData", obj({{"query", obj()}})).ToString().size(), 400'000u);
}

}  // namespace
}  // namespace game
