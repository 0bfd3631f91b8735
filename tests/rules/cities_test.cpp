#include "rules/cities.h"

#include "data/durations.h"
#include "data/file_io.h"
#include "ruled.h"
#include "rules/city_lists.h"
#include "rules/city_war.h"
#include "rules/rewards.h"
#include "server/sample/cities.h"
#include "ui/banners.h"

namespace game {
namespace {

// A Chinese player in Beijing, with the cities of the sample world.
class CitiesTest : public Ruled {
 protected:
  CitiesTest() {
    u->banners.make<Banners>();
    i->fio.make<FileIO>(*i->workers, files_);
    const std::map<std::string, XSONObject*> tables = {{"citiesHash", &i->fio->citiesHash},
                                                       {"countriesArray", &i->fio->countriesArray},
                                                       {"countriesHash", &i->fio->countriesHash},
                                                       {"countryCityMap", &i->fio->countryCityMap},
                                                       {"countryCapitalMap", &i->fio->countryCapitalMap}};
    for (const auto& [name, text] : server::dataFiles()) *tables.at(name) = XSONObject::Parse(text);
    const auto& home = server::capitalOf("CN");
    info()["location"].SetField("latitude", home.latitude);
    info()["location"].SetField("longitude", home.longitude);
    i->cities->begin();
  }

  static std::string capital(const char* nation) { return server::capitalOf(nation).id; }
  static XSONObject city(int64_t opens, const char* holder = "", int64_t since = 1) {
    return XSONObject::obj({{"pu2", opens},
                            {"occupyTime3", since},
                            {"ownerList3", XSONObject::arr({"a1"})},
                            {"ownerInfo3", XSONObject::obj({{"nation", holder}})}});
  }
  void receive(std::initializer_list<std::pair<std::string_view, XSONObject>> cities,
               const char* part = "requestedCitiesData") {
    i->cities->queryCitiesDataCallback(
        XSONObject::obj({{"citiesData", XSONObject::obj({{part, XSONObject::obj(cities)}})}}));
  }

 private:
  const Folder folder_;
  engine::Files files_{folder_.path};
};

TEST_F(CitiesTest, NationsAreAtWarOverTheirCapitals) {
  auto lent = city(now, "JP");
  lent["ownerInfo3"].SetField("brotherhoodNation", "FR");
  receive({{capital("IN"), city(now, "CN")}, {capital("CN"), lent}, {capital("US"), city(now, "RU")}});
  const std::map<std::string, bool, std::less<>> wars = {{"FR", false}, {"IN", true}};
  EXPECT_EQ(i->cities->nationWarStatus(), wars);
  receive({{capital("CN"), city(now, "CN")}});
  EXPECT_EQ(i->cities->nationWarStatus().size(), 1);
}

TEST_F(CitiesTest, AHeldCityIsLootedUntilItIsEmptyAndAgainWhenItIsHeldAnew) {
  const auto& war = *i->cityWar;
  const auto ucid = capital("JP"), other = capital("US");
  const auto hold = [&](int64_t since) {
    receive({{ucid, city(now, "CN", since)}, {other, city(now, "CN", 1)}}, "occupiedCitiesData3");
  };
  hold(1);
  const auto most = war.getOccupiedCityLootLeft(ucid);
  ASSERT_GT(most, 0);
  for (int64_t k = 0; k < most + 1; ++k) i->cityWar->occupiedCityLoot(ucid);
  EXPECT_EQ(war.getOccupiedCityLootLeft(ucid), 0);
  hold(1);
  EXPECT_EQ(war.getOccupiedCityLootLeft(ucid), 0);
  hold(2);
  EXPECT_EQ(war.getOccupiedCityLootLeft(ucid), most);
  receive({}, "occupiedCitiesData3");
  EXPECT_EQ(war.getOccupiedCityLootLeft(ucid) + war.getOccupiedCityLootLeft(other), 0);
}

TEST_F(CitiesTest, RejoiningABrotherhoodDoesNotRenewTheLootOfCities) {
  const auto ucid = capital("JP");
  const auto hold = [&] { receive({{ucid, city(now, "CN")}}, "occupiedCitiesData3"); };
  hold();
  i->cityWar->occupiedCityLoot(ucid);
  const auto left = i->cityWar->getOccupiedCityLootLeft(ucid);
  i->d->serverTime += 6 * dayMs;
  receive({}, "occupiedCitiesData3");
  i->cityWar->occupiedCityLoot(ucid);
  hold();
  EXPECT_EQ(i->cityWar->getOccupiedCityLootLeft(ucid), left);
}

// Cities are awaited only while their data is missing, and for a minute at most.
TEST_F(CitiesTest, HeldCitiesAreAwaitedAfterAStart) {
  const auto begin = [&] {
    i->cities->begin();
    return i->cities->areOwnAwaited();
  };
  EXPECT_FALSE(begin());
  receive({{capital("JP"), city(now, "CN")}}, "occupiedCitiesData3");
  EXPECT_TRUE(begin());
  receive({}, "occupiedCitiesData3");
  EXPECT_FALSE(i->cities->areOwnAwaited());
  receive({{capital("JP"), city(now, "CN")}}, "occupiedCitiesData3");
  EXPECT_TRUE(begin());
  i->d->serverTime += minuteMs;
  EXPECT_FALSE(i->cities->areOwnAwaited());
}

// Of several cities that strengthen the same units only the best counts. An unknown kind of bonus is skipped.
TEST_F(CitiesTest, HeldCitiesStrengthenUnits) {
  constexpr std::tuple<const char*, int, int> held[] = {
      {"FR", 99, 1}, {"JP", 6, 10}, {"US", 6, 40}, {"IN", 1, 1}};
  auto cities = XSONObject::obj();
  for (const auto& [nation, kind, level] : held) {
    i->fio->citiesHash[capital(nation)].SetField("buf", kind);
    cities.SetField(capital(nation), city(now, "CN"));
    cities[capital(nation)].SetField("lv", level);
  }
  i->cities->queryCitiesDataCallback(
      XSONObject::obj({{"citiesData", XSONObject::obj({{"occupiedCitiesData3", cities}})}}));
  const auto rules = db()["gameSettings"]["worldDominationControl"];
  rules["lvFactor"].SetNumber(40);
  rules["st5v2"].SetNumber(8);
  i->bm->refresh();
  const auto& bonuses = i->bm->getBattleBonuses();
  EXPECT_EQ(bonuses.cityAtk[UnitType::cavalry], 8 + 50);
  EXPECT_EQ(bonuses.cityHealth[UnitType::lightInfantry], 8 + 2);
  EXPECT_EQ(bonuses.cityHealth[UnitType::cavalry], 0);
  EXPECT_EQ(i->bm->getUnitBuff(UnitType::cavalry, UnitAttribute::atk, 1000), 580);
}

// The data of cities may come without it.
TEST_F(CitiesTest, TheRankingOfBrotherhoodsAlsoComesWithTheOtherRankings) {
  i->r->answers.add("getRankCallback", XSONObject::Parse(R"({"request":"success","playerHonorRank":1,
      "worldDominationRank":[{"brotherhoodName":"Owls"}]})"));
  i->r->answers.update();
  receive({{capital("US"), city(now)}});
  ASSERT_EQ(i->cities->wwBrotherhoodRankArray().Count(), 1);
  EXPECT_EQ(i->cities->wwBrotherhoodRankArray()[0]["brotherhoodName"].str(), "Owls");
}

// The server may list a city without data.
TEST_F(CitiesTest, ACityWithoutNewDataKeepsItsOldData) {
  receive({{capital("JP"), XSONObject::nullJO()}});
  EXPECT_FALSE(i->cities->live(capital("JP")).exists());
  receive({{capital("JP"), city(now, "CN")}});
  receive({{capital("JP"), XSONObject::nullJO()}});
  EXPECT_EQ(i->cities->live(capital("JP"))["pu2"].n(), now);
}

TEST_F(CitiesTest, AnAttackWindowIsOpenToItsLastMoment) {
  const auto& war = *i->cityWar;
  const auto window = war.getCityAttackWindowMilli(capital("JP"));
  const std::pair<int64_t, bool> cases[] = {{0, true}, {1, false}, {-window, true}, {-window - 1, false}};
  for (const auto& [opens, isOpen] : cases) {
    receive({{capital("JP"), city(now + opens)}});
    EXPECT_EQ(war.checkCityDeployTime(capital("JP")), isOpen) << opens;
  }
  EXPECT_FALSE(war.checkCityDeployTime(capital("FR")));  // the server has sent nothing about it
  db()["gameSettings"]["worldWarSettings"].SetField("specialCityAttackWindow", 5);
  EXPECT_EQ(war.getCityAttackWindowMilli(capital("EG")), 5000);
}

TEST_F(CitiesTest, AFarCityCostsMore) {
  const auto& war = *i->cityWar;
  db()["gameSettings"].SetField("wwTSRatio", 50);
  auto distances = db()["citiesCache"]["ts"][i->cityLists->getLocationKey()];
  for (const auto& [kilometres, cost] : {std::pair{0, 0}, {1, 0}, {301, 150}, {303, 152}}) {
    distances.SetField(capital("JP"), kilometres);
    EXPECT_EQ(war.getCityDeployRawTS(capital("JP")), cost) << kilometres;
  }
  distances.RemoveField(capital("JP"));
  const auto full = war.getCityDeployRawTS(capital("JP"));
  EXPECT_NEAR(double(full), 1050, 20);  // computed, and not free
  db()["gameSettings"]["itemControlV2"]["ReduceWWTS"].SetField("effect", 40);
  info()["advancedBuff"].SetField("ReduceWWTS", now);
  EXPECT_NEAR(double(war.getCityDeployTS(capital("JP"))), double(full) * 0.6, 1);
}

TEST_F(CitiesTest, CityListsFollowThePlayersLocation) {
  auto& lists = *i->cityLists;
  EXPECT_EQ(lists.nearby()[0].str(), capital("CN"));
  const auto isAbroad = [&] {
    for (const auto& [none, ucid] : lists.major())
      if (i->cities->land(ucid.str())["co"].str() == info()["nation"].str()) return false;
    return lists.major().Count() > 0;
  };
  EXPECT_TRUE(isAbroad());
  receive({{capital("US"), city(now + 5)}, {capital("FR"), city(now + 2)}, {"no such city", city(now)}});
  EXPECT_EQ(lists.major().ToString(), XSONObject::arr({capital("FR"), capital("US")}).ToString());

  info()["location"].SetField("latitude", server::capitalOf("FR").latitude);
  info()["location"].SetField("longitude", server::capitalOf("FR").longitude);
  info().SetField("nation", "FR");
  lists.updateCityCacheOnLocationChange();
  EXPECT_EQ(lists.nearby()[0].str(), capital("FR"));
  const int nearby = lists.nearby().Count();
  EXPECT_TRUE(isAbroad());
  for (const char* part : {"ts", "nearby"}) EXPECT_EQ(db()["citiesCache"][part].Count(), 1) << part;

  // A city that was added to the world since the last start.
  i->fio->citiesHash.SetField("new", i->fio->citiesHash[capital("FR")].clone());
  lists.updateCityCache();
  EXPECT_EQ(lists.nearby().Count(), nearby + 1);
  EXPECT_TRUE(db()["citiesCache"]["ts"][lists.getLocationKey()].HasField("new"));
}

TEST_F(CitiesTest, ThereAreAtMostTenFavouriteCities) {
  auto& lists = *i->cityLists;
  for (const char* list : {"occupied", "major", "fav", "favList"}) db()["citiesCache"].RemoveField(list);
  EXPECT_EQ(lists.occupied().Count(), 0);
  lists.updateCityCache();  // the server keeps none of them
  EXPECT_GT(lists.major().Count(), 0);
  const auto ids = i->fio->citiesHash.keys();
  for (int k = 0; k < 11; ++k) EXPECT_EQ(lists.addCityToFavoriate(ids[size_t(k)]), k < 10);
  EXPECT_TRUE(lists.deleteCityFromFavoriate(ids[3]));
  EXPECT_FALSE(lists.deleteCityFromFavoriate(ids[3]));
  EXPECT_EQ(lists.favourites().Count(), 9);
}

// The player can't enter the world war before the first answer.
TEST_F(CitiesTest, ALostFirstRequestIsSentAgain) {
  i->r.make<RemoteDatabaseX>(*i->d, LinkSettings{});  // a new link, which does not have the first request
  i->cities->frame();
  EXPECT_FALSE(i->r->isQueued("queryCitiesData"));
  i->d->serverTime += 200 * secondMs;
  i->cities->frame();
  EXPECT_TRUE(i->r->isQueued("queryCitiesData"));
}

TEST_F(CitiesTest, AnOpeningCapitalIsAnnouncedOnce) {
  receive({{capital("CN"), city(now + 59'000)}, {capital("US"), city(now + 61'000)}});
  receive({{capital("CN"), city(now)}});
  const auto* news = u->banners->broadcast();
  ASSERT_TRUE(news);
  EXPECT_NE(news->msg.find("Beijing"), std::string::npos);
  u->banners->broadcastEnded();
  EXPECT_FALSE(u->banners->broadcast());
}

}  // namespace
}  // namespace game
