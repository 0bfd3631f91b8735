#include "rules/chests.h"

#include "data/durations.h"
#include "rules/gem_offers.h"
#include "rules/rewards.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

constexpr int64_t hour = 3600 * 1000;

class KingsChests : public Ruled {
 protected:
  KingsChests() { i->chests->checkChestSlotUnlock(); }

  std::string held() {
    std::string types;
    for (const auto& [unused, record] : chest()["slotData"]) types += record["type"].str() + " ";
    return types;
  }
  XSONObject chest() { return info()["king"]["chest"]; }
  void pass(int64_t time) {
    i->d->serverTime += time;
    i->chests->checkChestOpenProcess();
  }
  void openAll() {
    for (Rounds rounds; i->chests->getOccupiedChestCount() > 0; ++rounds) {
      chest()["slotData"][0].SetField("canActivate", true);
      i->chests->activateChest(0);
    }
  }
};

TEST_F(KingsChests, ComeOnceADayFromEachSource) {
  EXPECT_EQ(i->chests->getChestUnlockCount(), 3);
  for (const char* type : {"matchChest", "matchChest", "campaignChest"}) i->chests->addChest(type);
  EXPECT_EQ(held(), "matchChest campaignChest ");
  EXPECT_EQ(i->chests->getChestAddConditions(), (std::vector<std::string>{"worldWar", "special"}));
  i->chests->addChest("worldWarChest");
  EXPECT_EQ(held(), "matchChest campaignChest worldWarChest ");  // the special chest finds no slot, and waits
  openAll();
  i->chests->addChest("matchChest");
  EXPECT_EQ(held(), "specialChest ");

  pass(gameDayMs);
  EXPECT_EQ(i->chests->getChestAddConditions().size(), 4u);
}

TEST_F(KingsChests, WaitForASlotWithoutLosingTheDaysTurn) {
  for (int k = 0; k < 4; ++k) i->chests->addChest("vipChest");
  i->chests->addChest("campaignChest");
  EXPECT_EQ(held(), "vipChest vipChest vipChest ");
  openAll();
  i->chests->addChest("campaignChest");
  EXPECT_EQ(held(), "campaignChest ");
}

TEST_F(KingsChests, ForVIPsComeEachDay) {
  info()["vip"].SetField("currentPoints", 6000);
  pass(gameDayMs);
  EXPECT_EQ(held(), "vipChest vipChest ");
}

TEST_F(KingsChests, OpenOneAfterTheOther) {
  i->chests->addChest("matchChest");
  i->chests->addChest("campaignChest");
  i->chests->activateChest(0);
  i->chests->prepareChest(1);
  i->chests->prepareChest(0);  // another one is being opened
  EXPECT_TRUE(i->chests->isChestOpening(1));
  pass(hour - 1);
  EXPECT_FALSE(i->chests->anyChestReadyToActivate());
  pass(1);
  EXPECT_TRUE(i->chests->isChestReadyToActivate(1));
  i->chests->prepareChest(1);  // there is nothing left to wait for
  EXPECT_TRUE(u->badges->isChestReadyToOpen);
  EXPECT_EQ(i->chests->getChestOpenCountdown(), 0);
  i->chests->activateChest(1);
  EXPECT_EQ(held(), "matchChest ");
  EXPECT_EQ(i->rewards->onShow().size(), 10u);

  i->chests->addChest("worldWarChest");
  chest()["slotData"][0].SetField("canActivate", true);
  i->chests->prepareChest(1);
  i->chests->activateChest(0);
  EXPECT_TRUE(i->chests->isChestOpening(0));  // the one that is being opened has moved up
}

TEST_F(KingsChests, AreNotOpenedByAnOfferThatHasEnded) {
  i->chests->addChest("matchChest");
  i->chests->addChest("campaignChest");
  i->chests->prepareChest(1);
  i->chests->gemRequestOpenChest(1);
  pass(hour);
  const auto gems = info()["gem"].n();
  EXPECT_FALSE(i->gemOffers->doGemUsage());
  EXPECT_EQ(info()["gem"].n(), gems);
  EXPECT_EQ(held(), "matchChest campaignChest ");

  i->chests->prepareChest(0);
  i->chests->gemRequestOpenChest(0);
  EXPECT_TRUE(i->gemOffers->doGemUsage());
  EXPECT_EQ(held(), "campaignChest ");
  EXPECT_LT(info()["gem"].n(), gems);
}

TEST_F(KingsChests, EndAnOpeningWhoseChestIsGone) {
  chest().SetField("openingChest", true);
  chest().SetField("openingChestID", 7);
  chest().SetField("openingChestUntil", now);
  pass(0);
  EXPECT_FALSE(chest()["openingChest"].b());
}

TEST_F(KingsChests, TheSpecialChestGivesOnePrizeATap) {
  auto rules = db()["gameSettings"]["dailyChestControl"]["specialChest"];
  rules.SetField("lastSeconds", 10);
  rules.SetField("maxClickPerSecond", 4);
  for (const char* source : {"match", "campaign", "worldWar"})
    chest().SetField(std::string(source) + "ChestGot", true);
  for (const char* type : {"vipChest", "specialChest"}) i->chests->addChest(type);
  for (int k = 0; k < 2; ++k) chest()["slotData"][k].SetField("canActivate", true);
  i->chests->activateChest(1);
  EXPECT_EQ(held(), "vipChest specialChest ");
  EXPECT_TRUE(i->rewards->onShow().empty());
  EXPECT_EQ(i->chests->specialChestRewards().size(), 40u);
  for (int k = 0; k < 7; ++k) i->chests->claimSpecialChestRewards();
  EXPECT_EQ(held(), "vipChest ");
  EXPECT_EQ(i->chests->specialChestRewards().size(), 33u);
  EXPECT_EQ(u->toasts->list().size(), 7u);
  i->chests->resetSpecialChestRewards();
  i->chests->claimSpecialChestRewards();
  EXPECT_EQ(u->toasts->list().size(), 7u);
}

}  // namespace
}  // namespace game
