#include "data/file_io.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/scroll.h"
#include "engine/slider.h"
#include "rules/brotherhood.h"
#include "rules/cities.h"
#include "rules/city_lists.h"
#include "rules/city_war.h"
#include "rules/guide.h"
#include "tests/play/played.h"
#include "texts/unit_texts.h"

namespace game {
namespace {

class WorldWarPlayed : public Played {
 protected:
  CityWar& war() const { return *i()->cityWar; }
  int64_t own() const { return db()["units"]["lightInfantry"]["own"].n(); }
  int64_t sand() const { return db()["playerInfo"]["timeSand"]["curPoints"].n(); }
  int64_t gems() const { return db()["playerInfo"]["gem"].n(); }
  int64_t battles() const { return db()["playerInfo"]["wwBattleCount"].n(0); }
  // An army that has been sent counts for the daily task, and brings a chest.
  int64_t counted() const { return db()["playerInfo"]["dailyTask"]["task6"]["current"].n(); }
  bool hasChest() const { return db()["playerInfo"]["king"]["chest"]["worldWarChestGot"].b(); }
  XSONObject scoreIn(const std::string& ucid) const {
    const auto scores = i()->cities->live(ucid)["battleScore"];
    return scores.HasField(i()->d->uuid) ? scores[i()->d->uuid] : XSONObject();
  }

  void look(const std::string& what) {
    stage->step(10);
    picture("world war " + what);
  }
  // A city to which an army can be sent now, and that the player's side doesn't hold.
  std::string openCity() const {
    for (const auto& ucid : i()->fio->citiesHash.keys())
      if (war().isCityDeployable(ucid) && !war().isCityOwner(ucid)) return ucid;
    return "";
  }
  void setSoldiers(int64_t units) {
    db()["units"]["lightInfantry"].SetField("own", units);
    i()->sync->setUnits();
    heartbeat();
  }
  // Waits until no answer is pending that would replace what a test writes into a city.
  void untilNoCityAwaited() {
    until(
        [&] { return !i()->r->isAwaited("queryCitiesData") && !i()->r->isAwaited("queryCitiesDataByIDs"); });
  }
  void untilCityShows(const std::string& ucid, const std::function<bool()>& condition) {
    i()->cities->checkUnvalidCitiesData(true);
    until([&] { return i()->cities->live(ucid).exists() && condition(); });
  }
};

// From the battle entrance to a city, with a part of the army: its score appears in the ranking.
TEST_F(WorldWarPlayed, AnArmyFightsForACity) {
  playAs("captain");
  setSoldiers(2000);
  until([&] { return i()->cities->initCitiesDataReceieved(); });
  const auto ucid = openCity();
  ASSERT_NE(ucid, "");
  u()->open("battleEntranceUI");
  look("entrance");
  stage->tap("battleEntranceUI/worldWar");
  look("cities");
  i()->cityLists->addCityToFavoriate(ucid);
  stage->tap("worldWarUI/favoriate");
  stage->step(3);
  stage->tapRow("citiesContainer", 0, "deployButton");
  look("city");

  stage->tap("wwPreDeployUI/deployButton");
  stage->step(3);
  stage->type("wwDeployUI/rows/lightInfantryUI/count/number", "500");
  EXPECT_NE(stage->text("wwDeployUI/troopNotice").find("captain"), std::string::npos);
  look("army");
  overfill("timeSand");
  const auto before = sand();
  const auto cost = war().getCityDeployTS(ucid);
  war().chosen.army = {500};
  const auto price = war().getIllusionPrice({500});
  ASSERT_GE(gems(), price);
  const auto had = gems(), fought = battles();
  stage->tap("wwDeployUI/deployButton");
  look("illusions");
  const auto slider = stage->find("illusionSlider")->get<Slider>();
  slider->moveTo(1);
  stage->step();
  EXPECT_EQ(stage->text("illusionPrice/number"), getNumberText(5 * price));
  db()["playerInfo"]["gem"].SetNumber(5 * price - 1);
  stage->step();
  EXPECT_FALSE(stage->find("yesButton")->get<Button>()->usable());
  db()["playerInfo"]["gem"].SetNumber(had);
  slider->moveTo(0);
  stage->step();
  const auto tasks = counted();
  EXPECT_FALSE(hasChest());
  stage->tap("yesButton");
  EXPECT_EQ(own(), 1500);
  EXPECT_EQ(gems(), had - price);
  EXPECT_EQ(sand(), before - cost);
  until([&] { return battles() == fought + 1; });
  stage->step(3);
  EXPECT_EQ(counted(), tasks + 1);
  EXPECT_TRUE(hasChest());
  EXPECT_TRUE(stage->find("worldWarUI")->isVisible());
  EXPECT_FALSE(stage->find("wwPreDeployUI")->isOn());

  pass(31);
  untilCityShows(ucid, [&] { return scoreIn(ucid).exists() && scoreIn(ucid)["score"].n() > 0; });
  war().chosen.city = ucid;
  u()->openOver("wwPreDeployUI");
  look("ranking");

  // A rival with the same score was there earlier: the page shows one rank for the player, above and in the
  // list.
  untilNoCityAwaited();
  auto scores = i()->cities->live(ucid)["battleScore"];
  const auto& player = i()->d->uuid;
  const auto score = scores[player].clone();
  scores.RemoveField(player);
  scores.SetField("rival", score);
  scores.SetField(player, score.clone());
  stage->step();
  const auto medal = stage->find("battleList")->children()[0]->find("medal");
  // The emperor is first, the rival second.
  EXPECT_EQ(medal->get<engine::Image>()->sprite().name(), "medal3");
  EXPECT_EQ(war().getCityDeployRank(ucid), 3);
  u()->openOver("battleHistoryUI");
  look("battles");
  EXPECT_GT(war().getCityDeployRank(ucid), 0);

  // A player who can't pay for illusions isn't asked about them.
  u()->close();
  u()->openOver("wwDeployUI");
  stage->step(3);
  stage->type("wwDeployUI/rows/lightInfantryUI/count/number", "500");
  const auto left = gems();
  db()["playerInfo"]["gem"].SetNumber(price - 1);
  stage->tap("wwDeployUI/deployButton");
  db()["playerInfo"]["gem"].SetNumber(left);
  EXPECT_FALSE(stage->find("wwIllusionUI")->isOn());
  until([&] { return battles() == fought + 2; });

  // A player who declines the illusions pays no gems.
  u()->openOver("wwDeployUI");
  stage->step(3);
  stage->type("wwDeployUI/rows/lightInfantryUI/count/number", "500");
  stage->tap("wwDeployUI/deployButton");
  stage->step(12);
  stage->find("wwIllusionUI")->call("illusionSkip");
  until([&] { return battles() == fought + 3; });
  EXPECT_EQ(gems(), left);
}

// Two equal armies count as two. The player with the best score when the window closes gets the city, and a
// letter with the rewards.
TEST_F(WorldWarPlayed, ACityIsWon) {
  playAs("emperor");
  setSoldiers(5000);
  until([&] { return i()->cities->initCitiesDataReceieved(); });
  const auto ucid = openCity();
  ASSERT_NE(ucid, "");
  const auto fought = battles();
  for (int k = 1; k <= 2; ++k) {
    ASSERT_TRUE(war().deploy(ucid, {2000}));
    until([&] { return battles() == fought + k; });
  }
  EXPECT_EQ(own(), 1000);
  const auto closes = i()->cities->live(ucid)["pu2"].n() + war().getCityAttackWindowMilli(ucid);
  pass(double(closes - i()->d->serverTime) / 1000 + 60);
  untilCityShows(ucid, [&] { return war().isCityOwner(ucid); });
  heartbeat();
  bool isTold = false;
  for (const auto& [umid, letter] : db()["interact"]["messages"])
    isTold |= letter["msgType"].str("") == "CityOccupied" && letter["ucid"].str() == ucid &&
              letter["rewards"]["money"].n(0) > 0;
  EXPECT_TRUE(isTold);
  i()->cityLists->addCityToFavoriate(ucid);
  stage->step();
  restartGame();
  EXPECT_TRUE(i()->cityLists->favourites().ToString().find(ucid) != std::string::npos);
}

// The server is down while the army marches: no soldiers get lost.
TEST_F(WorldWarPlayed, AnArmyArrivesThoughTheServerWasAway) {
  playAs("captain");
  setSoldiers(2000);
  until([&] { return i()->cities->initCitiesDataReceieved(); });
  const auto ucid = openCity();
  const auto fought = battles();
  ASSERT_TRUE(war().deploy(ucid, {1500}));
  until([&] { return battles() == fought + 1; });
  server.stop();
  stage->step(30);
  restartServer();
  pass(31);
  restartGame();
  untilCityShows(ucid, [&] { return scoreIn(ucid).exists() && scoreIn(ucid)["score"].n() > 0; });
  EXPECT_EQ(own(), 500);
}

// The city's window has closed while the order was under way: everything is refunded, and there is no chest.
TEST_F(WorldWarPlayed, ARefusedArmyIsRefunded) {
  playAs("captain");
  setSoldiers(2000);
  until([&] { return i()->cities->initCitiesDataReceieved(); });
  const auto ucid = openCity();
  ASSERT_NE(ucid, "");
  EXPECT_FALSE(war().deploy(ucid, {2001}));  // more than there are
  EXPECT_FALSE(war().deploy(ucid, {}));
  const auto fought = battles(), had = gems(), sandBefore = sand();
  i()->cities->live(ucid).SetField("pu2", i()->d->serverTime);  // for this client the window is still open
  server.advance(7'200'000);
  ASSERT_TRUE(war().deploy(ucid, {500}, 1));
  EXPECT_EQ(own(), 1500);
  until([&] { return !i()->r->isAwaited("uploadCityBattleDetails"); });
  stage->step(3);
  EXPECT_EQ(own(), 2000);
  EXPECT_EQ(gems(), had);
  EXPECT_GE(sand(), sandBefore);
  EXPECT_EQ(battles(), fought);
  EXPECT_FALSE(hasChest());
}

// The first heartbeat is answered before the table of cities is there.
TEST_F(WorldWarPlayed, AHeartbeatDoesNotNeedTheTableOfCities) {
  playAs("emperor");
  until([&] { return i()->cityLists->occupied().Count() > 0; });
  const auto cities = std::exchange(i()->fio->citiesHash, {});
  heartbeat();
  i()->fio->citiesHash = cities;
}

// The holder can loot a city once it can't be attacked any more.
TEST_F(WorldWarPlayed, AHeldCityIsLooted) {
  playAs("emperor");
  until([&] { return i()->cities->initCitiesDataReceieved(); });
  const auto held = [&] {
    for (const auto& [none, ucid] : i()->cityLists->occupied())
      if (war().isCityOwner(ucid.str())) return ucid.str();
    return std::string();
  }();
  ASSERT_NE(held, "");
  const auto opens = [&] { return i()->cities->live(held)["pu2"].n(); };
  const auto left = opens() + war().getCityAttackWindowMilli(held) - i()->d->serverTime;
  pass(double(left) / 1000 + 40);
  untilCityShows(held, [&] { return opens() > i()->d->serverTime; });
  i()->cityLists->addCityToFavoriate(held);
  u()->open("worldWarUI");
  stage->step(10);
  stage->tap("worldWarUI/favoriate");
  // Of several holders the server names one; each of them sees their own name.
  auto city = i()->cities->live(held);
  const auto badge = BSONObject::obj({{"brotherhoodName", "Others"}});
  city.SetField("ownerInfo3",
                BSONObject::obj({{"nation", "US"}, {"username", "Bob"}, {"brotherhood", badge}}));
  stage->step(3);
  EXPECT_EQ(stage->find("citiesContainer")->below()[0]->find("owner")->get<Text>()->text(),
            "emperor, " + db()["brotherhood"]["brotherhoodName"].str());
  const auto loots = war().getOccupiedCityLootLeft(held);
  ASSERT_GT(loots, 0);
  look("loot");
  stage->tapRow("citiesContainer", 0, "lootButton");
  EXPECT_EQ(war().getOccupiedCityLootLeft(held), loots - 1);

  // After the next window nobody knows yet who has won: until then there is no loot.
  untilNoCityAwaited();
  i()->cities->live(held).SetField("pu2", i()->d->serverTime - war().getCityAttackWindowMilli(held) - 1000);
  stage->step();  // only one frame: later the server may have told who has won
  EXPECT_FALSE(stage->find("citiesContainer")->below()[0]->find("lootButton")->isVisible());
}

// The cities of a brotherhood make its members stronger, and nobody else.
TEST_F(WorldWarPlayed, LeavingABrotherhoodEndsTheBonusOfItsCities) {
  playAs("captain");
  const auto held = [&] { return i()->cityLists->occupied().Count(); };
  const auto strength = [&] {
    return u()->unitTexts->getUnitAttribute(UnitType::cavalry, UnitAttribute::atk);
  };
  until([&] { return held() > 0; });
  const auto before = strength();
  i()->brotherhood->quitBrotherhood();
  until([&] { return !i()->brotherhood->isPlayerInBrotherhood(); });
  until([&] { return held() == 0; }, 5);
  EXPECT_NE(strength(), before);
}

// Two notices explain the first city and those of the player's side, once.
TEST_F(WorldWarPlayed, TheGuideExplainsTheWorldWarOnce) {
  playAs("captain");
  for (const char* mark : {"n38Finished", "n39Finished"}) db()["playerInfo"]["notice"].SetField(mark, false);
  u()->open("worldWarUI");
  until([&] { return i()->guide->active() == "n38"; });
  look("first notice");
  stage->tap("noteButton");
  EXPECT_EQ(i()->guide->active(), "n39");
  look("second notice");
  stage->tap("noteButton");
  stage->step(20);
  EXPECT_EQ(i()->guide->active(), "");
}

TEST_F(WorldWarPlayed, CitiesOfANationAreFoundByItsLetters) {
  playAs("emperor");
  until([&] { return i()->cities->initCitiesDataReceieved(); });
  auto many = XSONObject::arr();  // two pages of them
  for (const auto& ucid : i()->fio->citiesHash.keys()) many.Add(ucid);
  for (const char* nation : {"CN", "JP"}) i()->fio->countryCityMap.SetField(nation, many.clone());
  u()->open("worldWarUI");
  look("occupied");
  stage->tap("worldWarUI/homeland");
  stage->step(2);
  for (const size_t page : {1, 0, 1}) {  // without a pause between the taps
    stage->tapRow("cityPageList", page);
    EXPECT_EQ(i()->cityWar->chosen.page, page);
  }
  stage->find("cityScroll")->get<Scroll>()->setScrollY(0);
  stage->step(2);
  stage->tap("worldWarUI/nation");
  stage->type("nationInput", "xx");
  stage->tap("searchNationUI/find");
  EXPECT_TRUE(stage->find("searchNationUI")->isOn());
  stage->type("nationInput", "jp");
  look("search");
  stage->tap("searchNationUI/find");
  stage->step(3);
  stage->tap("worldWarUI/nation");
  // The field holds only two letters: old ones would leave no room.
  EXPECT_EQ(stage->find("nationInput")->get<InputField>()->text(), "");
  look("another search");
  u()->close("searchNationUI");
  stage->step(3);
  EXPECT_EQ(stage->find("citiesContainer")->below().size(), 20u);
  EXPECT_EQ(i()->cityWar->chosen.page, 0u);
  EXPECT_EQ(stage->find("cityScroll")->get<Scroll>()->scrollY(), 1);
  stage->tap("worldWarUI/special");
  look("special");
  for (const char* ranking : {"players", "brotherhoods"}) {
    stage->tap(std::string("worldWarUI/") + ranking);
    look(ranking);
  }
  stage->tapRow("brotherhoodsPage/ranks", 0);
  look("held cities");
  for (const auto& ucid : i()->fio->citiesHash.keys())
    if (war().checkCityDeployTime(ucid) && i()->cities->live(ucid)["ownerList3"].Count() == 0)
      war().chosen.city = ucid;
  u()->openOver("wwPreDeployUI");
  look("garrison");

  // Another server may leave out empty lists.
  untilNoCityAwaited();
  auto city = i()->cities->live(war().chosen.city).clone();
  for (const char* list : {"ownerList3", "battleScore"}) city.RemoveField(list);
  const auto told = XSONObject::obj({{"requestedCitiesData", XSONObject::obj({{war().chosen.city, city}})}});
  i()->cities->queryCitiesDataCallback(XSONObject::obj({{"citiesData", told}}));
  stage->step(2);
  EXPECT_TRUE(stage->find("noBattles")->isVisible());
}

}  // namespace
}  // namespace game
