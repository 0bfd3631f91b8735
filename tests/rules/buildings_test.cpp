#include "data/building_kinds.h"
#include "data/member_at.h"
#include "tests/rules/growth.h"

namespace game {
namespace {

TEST_F(Growth, ALevelIsPaidAndCompletesOnceItsTimeIsOver) {
  const auto need = i->buildings->getUpgrade(palace).value();
  const auto material = has("material"), prestige = info()["prestige"].n();
  EXPECT_TRUE(i->buildings->upgrade(palace));
  EXPECT_FALSE(i->buildings->upgrade(palace));
  EXPECT_EQ(has("material"), material - need.material);
  pass(need.seconds * 1000 - 1);
  EXPECT_EQ(db()["buildings"]["palaceLv"].n(), 1);
  pass(1);
  pass(0);
  const auto row = i->buildings->row("Palace", 2);
  EXPECT_EQ((*i->buildings)[palace]["lv"].n(), 2);
  EXPECT_EQ(db()["buildings"]["palaceLv"].n(), 2);
  EXPECT_EQ(info()["palaceLv"].n(), 2);
  EXPECT_EQ(db()["battles"]["maxAtkTimes"].n(), row["maxAtkTimes"].n());
  EXPECT_EQ(info()["timeSand"]["maxPoints"].n(), row["maxTimeSand"].n());
  EXPECT_EQ(info()["prestige"].n(), prestige + row["expGained"].n());
}

TEST_F(Growth, BonusesMakeUpgradesCheaperAndShorter) {
  const auto before = i->buildings->getUpgrade(bank).value();
  i->king->checkKingSlotUnlock();
  info()["king"]["policy"].SetField("cnCiv", XSONObject::Parse(R"({"mainLv":25,"attachLv":5,
    "attachBuffType":"resourceBuildingResBuff"})"));
  i->king->changeSlotData("policy", 0, "cnCiv");
  const auto cheaper = i->buildings->getUpgrade(bank).value();
  EXPECT_LT(cheaper.material, before.material);
  EXPECT_EQ(cheaper.seconds, before.seconds);
  info()["king"]["policy"]["cnCiv"].SetField("attachBuffType", "resourceBuildingTimeBuff");
  i->bm->refresh();
  const auto shorter = i->buildings->getUpgrade(bank).value();
  EXPECT_LT(shorter.seconds, before.seconds);
  info()["advancedBuff"].SetField("ReduceBuildingTime", now);
  EXPECT_LT(i->buildings->getUpgrade(bank)->seconds, shorter.seconds);
}

// Without storage, everything that is given during the construction of the first palace would be lost.
TEST_F(Ruled, ANewPlayerHasStorageBeforeAndWhileBuildingThePalace) {
  const auto table = db()["Buildings"];
  const auto newcomer = server::playerWithoutCity(
      {.uuid = "a2", .username = "Li", .nation = "CN", .now = now}, db(), db()["gameSettings"]);
  const auto roomOf = [&](const LevelGift& gift) { return memberAt(newcomer, gift.member).n(); };
  for (const auto& kind : buildingKinds)
    for (const auto& gift : kind.gifts)
      if (!gift.column.empty()) {
        EXPECT_EQ(giftAmount(newcomer, table, kind, gift), roomOf(gift)) << gift.member;
      }

  const auto& palace = *buildingKind("Palace");
  addBuilding(newcomer["buildings"], palace, newBuilding(palace, now + 5000, 0, 0));
  renewGifts(newcomer, table, palace);
  for (const auto& gift : palace.gifts)
    EXPECT_EQ(roomOf(gift), buildingRow(table, "Palace", 1)[gift.column].n()) << gift.member;
}

TEST_F(Growth, ARefundFillsAWarehouseThatHasGrownMeanwhile) {
  auto material = info()["material"];
  material["curPoints"].SetNumber(material["maxPoints"].n());
  const auto price = i->buildings->getPrice("Factory").material, full = has("material");
  ASSERT_TRUE(i->buildings->buy("Factory"));
  i->resources->incMaterial(price);
  material["maxPoints"].IncNumber(price);
  i->buildings->giveBack();
  EXPECT_EQ(has("material"), full + price);
}

// An end time without a running upgrade completes nothing; a running upgrade without an end time is over.
TEST_F(Growth, OnlyARunningUpgradeCompletes) {
  auto record = (*i->buildings)[bank];
  record.SetField("upgradeUntil", 100);
  pass(0);
  EXPECT_EQ(record["lv"].n(), 1);
  EXPECT_FALSE(i->buildings->finishNow(bank));
  record.SetField("upgrading", true);
  record.SetField("upgradeUntil", 0);
  pass(0);
  EXPECT_EQ(record["lv"].n(), 2);
}

TEST_F(Growth, AnUpgradeNeedsAllItsRequirements) {
  const auto possible = [&](const std::string& id) { return i->buildings->getUpgrade(id)->isPossible(); };
  EXPECT_FALSE(possible(bank));  // it needs a higher palace
  EXPECT_FALSE(i->buildings->upgrade(bank));
  db()["buildings"].SetField("palaceLv", 2);
  EXPECT_TRUE(possible(bank));
  i->buildings->row("Bank", 2).SetField("unlockCiv", 3);
  EXPECT_FALSE(possible(bank));
  db()["civilizations"]["civilization3"].SetField("curStat", 1);
  EXPECT_TRUE(possible(bank));

  info()["prestige"].SetNumber(0);
  EXPECT_FALSE(possible(palace));

  // The stars of the current level's unit count; a unit without stars passes.
  i->buildings->row("Barrack", 1).SetField("starNeed", 3);
  i->buildings->row("Barrack", 2).SetField("starNeed", 1);
  auto unit = db()["units"]["heavyInfantry"];
  unit.SetField("star", 2);
  EXPECT_FALSE(possible(barrack));
  unit.SetField("star", 3);
  EXPECT_TRUE(possible(barrack));
  unit.RemoveField("star");
  EXPECT_TRUE(possible(barrack));

  info()["material"].SetField("curPoints", i->buildings->getUpgrade(bank)->material);
  EXPECT_TRUE(i->buildings->upgrade(bank));
  EXPECT_EQ(has("material"), 0);
  (*i->buildings)[barrack].SetField("lv", 22);
  EXPECT_FALSE(i->buildings->getUpgrade(barrack));
}

TEST_F(Growth, TwoUpgradesRunAtOnceAndNewBuildingsCount) {
  db()["buildings"].SetField("palaceLv", 2);
  EXPECT_TRUE(i->buildings->upgrade(bank));
  EXPECT_TRUE(i->buildings->upgrade(barrack));
  EXPECT_EQ(i->buildings->getBuildingUpgradeQuota(), 0);
  EXPECT_FALSE(i->buildings->upgrade(palace));
  auto treasury = i->buildings->row("Treasury", 1);
  treasury.SetField("unlockPalaceLv", 3);
  EXPECT_FALSE(i->buildings->buy("Treasury"));
  treasury.SetField("unlockPalaceLv", 2);
  EXPECT_TRUE(i->buildings->buy("Treasury"));
  EXPECT_FALSE(i->buildings->buy("Treasury"));  // the first one still has to be placed
  EXPECT_NE(i->buildings->build({}), "");
  EXPECT_EQ(i->buildings->getBuildingUpgradeQuota(), -1);
}

TEST_F(Growth, SeveralStoresAddUp) {
  db()["buildings"].SetField("palaceLv", 4);
  const auto room = info()["money"]["maxPoints"].n();
  const auto gives = [&](int lv) { return i->buildings->row("Treasury", lv)["maxMoney"].n(); };
  for (int k = 0; k < 2; ++k) {
    EXPECT_NE(i->buildings->initSetting("Treasury", {}), "");
    pass(10 * dayMs);
  }
  EXPECT_EQ(info()["money"]["maxPoints"].n(), room + 2 * gives(1));
  EXPECT_TRUE(i->buildings->upgrade("5"));
  pass(10 * dayMs);
  EXPECT_EQ(info()["money"]["maxPoints"].n(), room + gives(2) + gives(1));
  EXPECT_EQ(db()["buildings"]["treasuryLv"].n(), 2);
}

TEST_F(Growth, ABarrackLevelUnlocksItsUnit) {
  EXPECT_FALSE(i->units->isUnitTypeUnlocked(UnitType::lightInfantry));
  EXPECT_EQ(db()["scrolls"]["scroll18"]["scrollStatus"].n(), 0);
  EXPECT_TRUE(i->buildings->upgrade(barrack));
  pass(dayMs);
  const auto archer = db()["units"]["lightInfantry"];
  EXPECT_EQ(archer["unitPhase"].n(), 1);
  EXPECT_EQ(archer["star"].n(), 1);
  EXPECT_EQ(archer["atk"].n(), db()["Units"]["Archer"]["atk"].n());
  EXPECT_GT(archer["price"].n(), 0);
  // The scrolls of all units so far are unlocked; scroll18 is for the first one, the swordsman.
  EXPECT_EQ(db()["scrolls"]["scroll18"]["scrollStatus"].n(), 1);
}

TEST_F(Growth, ThePalaceMaySkipLevels) {
  EXPECT_TRUE(i->buildings->upgrade(palace));
  const auto prestige = info()["prestige"].n();
  EXPECT_TRUE(i->buildings->directUpgardePalaceToLv(5));
  EXPECT_FALSE((*i->buildings)[palace]["upgrading"].b());
  EXPECT_EQ(info()["prestige"].n(), prestige + i->buildings->row("Palace", 5)["expGained"].n());
  EXPECT_FALSE(i->buildings->directUpgardePalaceToLv(5));
  EXPECT_FALSE(i->buildings->directUpgardePalaceToLv(99));
}

}  // namespace
}  // namespace game
