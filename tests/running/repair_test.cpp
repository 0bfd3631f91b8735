#include "running/repair.h"

#include "data/tree_additions.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class OldSaves : public Ruled {
 protected:
  void remove(std::string_view path) {
    const auto dot = path.rfind('.');
    i->d->get(path.substr(0, dot)).RemoveField(path.substr(dot + 1));
  }
  XSONObject scroll(std::string_view id) { return db()["scrolls"][id]; }
  // Makes a scroll look as it was saved before scrolls had a power.
  void makeOld(std::string_view id, std::initializer_list<std::pair<std::string_view, XSONObject>> members) {
    scroll(id).RemoveField("scrollUpgraded");
    scroll(id).SetField("power", 0);
    for (const auto& [name, value] : members) scroll(id).SetField(name, value);
  }
};

TEST_F(OldSaves, OfTheFirstVersionComeUpToDateAndStaySo) {
  for (const auto& addition : treeAdditions(now))
    if (addition.record == "playerInfo") info().RemoveField(addition.marker);
  for (const char* path : {"playerInfo.dailyResourceControl", "buff.lightInfantryAtk1Day", "units.broArmy",
                           "battles.arenaReports"})
    remove(path);
  info().SetField("notice", XSONObject::obj({{"n25Finished", true}}));
  db()["buildings"].SetField("palaceLv", 7);

  i->repair->dbVersionCheck();
  EXPECT_FALSE(info()["notice"]["n25Finished"].b());
  EXPECT_EQ(info()["dailyResourceControl"]["moneyLimit"].n(),
            db()["gameSettings"]["resControlv2"]["th7"]["moneyLimit"].n());
  const auto king = info()["king"];
  EXPECT_EQ(king["policy"]["gemBoughtSlot"].n(), 0);
  EXPECT_EQ(king["policy"]["germanyCiv"].ToString(),
            R"({"mainLv":1,"attachLv":1,"attachBuffType":"","nation":"DE"})");
  EXPECT_EQ(king["policy"]["arabicCiv"]["lng"].str(), "AR");
  EXPECT_FALSE(king["policy"]["egyptCiv"].HasField("nation"));
  EXPECT_EQ(king["equipmentItems"]["meteoriteOrange"].n(), 0);
  EXPECT_EQ(info()["rts"]["items"]["accelerate1"]["own"].n(), 20);
  EXPECT_EQ(info()["items"]["navyHealth7Day"].n(), 0);

  const auto once = db().ToString();
  i->d->serverTime += 100'000;
  i->repair->dbVersionCheck();
  EXPECT_EQ(db().ToString(), once);
}

TEST_F(OldSaves, MissingPartsStopNoOtherRepair) {
  remove("scrolls.scroll20");
  remove("playerInfo.notice");
  remove("playerInfo.expedition");
  remove("playerInfo.thronePositions");
  db().RemoveField("buff");
  for (UnitType type : unitTypes) db()["units"][nameOf(type)].RemoveField("currentPower");
  i->repair->dbVersionCheck();
  EXPECT_TRUE(info()["notice"].HasField("n34Finished"));
  EXPECT_TRUE(info()["expedition"].exists());
  EXPECT_TRUE(info()["thronePositions"].exists());
  EXPECT_TRUE(db()["units"]["navy"]["currentPower"].exists());
}

TEST_F(OldSaves, PiecesOfScrollsBecomePower) {
  // Both belong to the swordsman, and so does nothing else but a compound scroll.
  ASSERT_EQ(db()["Scrolls"]["scroll18"]["unlockUnit"].str(), "Swordsman");
  ASSERT_EQ(db()["Scrolls"]["scroll19"]["unlockUnit"].str(), "Swordsman");
  makeOld("scroll18", {{"lv1Used", 3}, {"lv3Used", 4}, {"lv3Count", 3}, {"activating", true}});
  makeOld("scroll19", {{"lv1Used", 5}, {"lv2Used", 5}, {"lv3Used", 5}, {"lv4Used", 5}, {"lv5Used", 5}});
  makeOld("scroll40", {{"lv2Used", 1}, {"lv2Count", 9}});
  auto unit = db()["units"]["heavyInfantry"];
  unit.RemoveField("power");
  db()["units"]["lightInfantry"].RemoveField("currentPower");
  const auto atk = unit["atk"].n();

  i->repair->dbVersionCheck();
  EXPECT_EQ(scroll("scroll18")["power"].n(), 2 * 3 + 4 * 5);
  EXPECT_EQ(scroll("scroll18")["lv3Used"].n(), 5);
  EXPECT_EQ(scroll("scroll18")["lv3Count"].n(), 0);
  EXPECT_FALSE(scroll("scroll18")["activating"].b());
  EXPECT_EQ(scroll("scroll19")["power"].n(), 100);
  EXPECT_EQ(scroll("scroll40")["power"].n(), 3);
  EXPECT_EQ(scroll("scroll40")["lv2Count"].n(), 9);
  EXPECT_EQ(unit["atk"].n(), atk + 3 * 3 * db()["Scrolls"]["scroll18"]["atk"].n());
  EXPECT_EQ(unit["power"].n(), 126);
  EXPECT_EQ(unit["currentPower"].n(), 126);
  EXPECT_EQ(unit["currentPowerMax"].n(), 300);
  EXPECT_EQ(unit["currentPowerPercent"].n(), 42);
}

TEST_F(OldSaves, StoresHoldWhatTheirBuildingsSay) {
  const auto tables = db();
  for (const char* kind : {"Treasury", "Treasury", "Warehouse"}) server::build(db(), tables, kind, 1, 2);
  server::build(db(), tables, "Treasury", 1, 1);
  const auto last = std::to_string(db()["buildings"]["buildingCount"].n());
  db()["buildings"][last].SetField("lv", 0);  // its first level is under way
  db()["buildings"].RemoveField("5");         // one of the treasuries is gone
  const auto people = info()["maxPopulation"].n();
  for (const char* path : {"playerInfo.money.maxPoints", "playerInfo.material.maxPoints",
                           "playerInfo.maxPopulation", "playerInfo.rts.maxPopulation"})
    i->d->get(path).SetNumber(1);

  auto palace = db()["buildings"]["1"];
  palace.SetField("type", "Castle");
  i->repair->dbFix();
  EXPECT_EQ(info()["money"]["maxPoints"].n(), 1);
  palace.SetField("type", "Palace");
  i->repair->dbFix();
  EXPECT_EQ(info()["money"]["maxPoints"].n(), 50'000 + db()["Buildings"]["Treasury"]["lv2"]["maxMoney"].n());
  EXPECT_EQ(info()["material"]["maxPoints"].n(),
            50'000 + db()["Buildings"]["Warehouse"]["lv2"]["maxMaterial"].n());
  EXPECT_EQ(info()["maxPopulation"].n(), people);
  EXPECT_EQ(info()["rts"]["maxPopulation"].n(), people);

  remove("playerInfo.rts.maxPopulation");  // a server may leave it out until the first camp
  i->repair->dbVersionCheck();
  i->repair->dbFix();
  EXPECT_EQ(info()["rts"]["maxPopulation"].n(), people);
}

TEST_F(OldSaves, TheUnitOfTheBarracksLevelIsAdded) {
  auto archers = db()["units"]["lightInfantry"];
  ASSERT_EQ(archers["unitPhase"].n(), 0);
  db()["buildings"]["2"].SetField("lv", 2);
  ASSERT_EQ(db()["buildings"]["2"]["type"].str(), "Barrack");
  archers.SetField("atk", 0);
  archers.SetField("health", 0);
  db()["Units"]["Archer"].SetField("atk", 100);
  db()["Units"]["Archer"].SetField("health", 276);
  for (int start = 0; start < 2; ++start) {
    i->repair->dbFix();
    EXPECT_EQ(archers["unitPhase"].n(), 1);
    EXPECT_EQ(archers["price"].n(), 200);
    EXPECT_EQ(archers["trainTime"].n(), 44);
    EXPECT_TRUE(db()["Units"]["Archer"]["unlock"].b());
  }
}

}  // namespace
}  // namespace game
