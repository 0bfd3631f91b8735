#include "rules/king.h"

#include "rules/gem_offers.h"
#include "rules/training.h"
#include "tests/rules/growth.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class KingsSlots : public Ruled {
 protected:
  std::vector<std::string> policies() {
    std::vector<std::string> ids;
    for (const auto& [none, id] : info()["king"]["policy"]["slotData"]) ids.push_back(id.str());
    return ids;
  }
};

TEST_F(KingsSlots, GrowAndHoldEachAdvantageOnce) {
  i->king->checkKingSlotUnlock();
  i->king->changeSlotData("policy", 0, "cnCiv");
  i->king->changeSlotData("policy", 1, "ukCiv");
  i->king->changeSlotData("policy", 2, "cnCiv");
  i->king->changeSlotData("policy", 1, "ukCiv");
  i->king->changeSlotData("policy", 3, "usCiv");  // there is no such slot
  EXPECT_EQ(policies(), (std::vector<std::string>{"", "ukCiv", "cnCiv"}));

  db()["buildings"].SetField("palaceLv", 5);
  info()["king"]["policy"].SetField("gemBoughtSlot", 1);
  i->king->checkKingSlotUnlock();
  EXPECT_EQ(i->king->getKingUnlockedSlotCount("policy"), 6);
  EXPECT_EQ(i->king->getKingUnlockedSlotCount("equipment"), 5);
  db()["buildings"].SetField("palaceLv", 0);
  i->king->checkKingSlotUnlock();
  EXPECT_EQ(i->king->getKingUnlockedSlotCount("policy"), 4);
  EXPECT_EQ(policies(), (std::vector<std::string>{"", "ukCiv", "cnCiv", "", "", ""}));
}

TEST_F(KingsSlots, TellWhatUnlocksMore) {
  using Type = King::UnlockCondition::Type;
  const auto list = [&] {
    std::string text;
    for (const auto& [type, value] : i->king->getUnlockConditions("policy"))
      if (type != Type::gem) text += (type == Type::vipLv ? "v" : "th") + std::to_string(value) + " ";
    return text;
  };
  db()["buildings"].SetField("palaceLv", 7);
  info()["vip"].SetField("currentPoints", 6000);
  EXPECT_EQ(list(), "th9 th10 v9 ");
  db()["buildings"].SetField("palaceLv", 10);
  info()["vip"].SetField("currentPoints", 100'000);
  EXPECT_EQ(list(), "");
  EXPECT_EQ(i->king->getUnlockConditions("policy").size(), 10u);
  EXPECT_EQ(i->king->getUnlockConditions("policy")[0].value, 200);
}

class KingsAdvantages : public Ruled {
 protected:
  static constexpr auto main = King::Attr::main, attach = King::Attr::attach;

  KingsAdvantages() {
    i->king->checkKingSlotUnlock();
    db()["buildings"].SetField("palaceLv", 10);
  }
  XSONObject king() { return info()["king"]; }
  // Gives the player all goods for the next level of an advantage.
  void provide(King::Attr attr, const char* id) {
    for (const auto& good : i->king->getUpgrade(attr, "policy", id).goods)
      (good.id == "sceptre" ? king() : king()["policyItems"]).SetField(good.id + good.quality, good.needed);
  }
  void pass(int64_t seconds) {
    i->d->serverTime += seconds * 1000;
    i->king->checkUpgradeProcess();
  }
};

TEST_F(KingsAdvantages, AreUpgradedOneAtATimeForGoodsOfTheNextQuality) {
  king()["policy"]["cnCiv"].SetField("mainLv", 5);
  db()["gameSettings"]["policyConfig"]["mainAttrLv"]["lv6"].SetField("needSceptreNumber", 7);
  const auto next = i->king->getUpgrade(main, "policy", "cnCiv");
  EXPECT_EQ(next.quality, "Green");
  EXPECT_EQ(next.goods[0].needed, 7);
  EXPECT_FALSE(i->king->upgrade(main, "policy", "cnCiv"));
  provide(main, "cnCiv");
  EXPECT_TRUE(i->king->upgrade(main, "policy", "cnCiv"));
  provide(main, "usCiv");
  EXPECT_FALSE(i->king->upgrade(main, "policy", "usCiv"));
  EXPECT_EQ(king()["sceptreGreen"].n(), 0);
  pass(next.seconds - 1);
  EXPECT_EQ(i->king->getAttrLv(main, "policy", "cnCiv"), 5);
  pass(1);
  EXPECT_EQ(i->king->getAttrLv(main, "policy", "cnCiv"), 6);

  db()["buildings"].SetField("palaceLv", 1);
  provide(main, "cnCiv");
  EXPECT_FALSE(i->king->upgrade(main, "policy", "cnCiv"));
  king()["policy"]["cnCiv"].SetField("mainLv", 25);
  db()["buildings"].SetField("palaceLv", 10);
  provide(main, "cnCiv");
  EXPECT_FALSE(i->king->upgrade(main, "policy", "cnCiv"));
}

TEST_F(KingsAdvantages, GiveTheirBonusWhileInASlot) {
  const auto [name, percent] = i->king->getBuff(main, "policy", "cnCiv");
  ASSERT_EQ(name, "moneyBuff");
  const float before = i->bm->getBankBuffTotal();
  king()["policy"]["cnCiv"].SetField("mainLv", 10);
  i->king->changeSlotData("policy", 1, "cnCiv");
  EXPECT_FLOAT_EQ(i->bm->getBankBuffTotal(), before + 0.1f);
  EXPECT_EQ(info()["policyBuff"]["moneyBuff"].n(), 10);
  EXPECT_EQ(info()["equipmentBuff"]["navyHP"].n(), 0);

  // The attached attribute adds a part of the main one's strength, here to the same bonus, up to a limit.
  king()["policy"]["cnCiv"].SetField("attachBuffType", "moneyBuff");
  EXPECT_EQ(i->king->getBuff(attach, "policy", "cnCiv").percent, 2);
  EXPECT_EQ(i->king->getKingAdvantageFullBuff("policy")["moneyBuff"].n(), 12);
  db()["gameSettings"].SetField("maxSingleBuff", 11);
  EXPECT_EQ(i->king->getKingAdvantageFullBuff("policy")["moneyBuff"].n(), 11);
}

TEST_F(Growth, PoliciesLowerCostsAndTimes) {
  db()["buildings"].SetField("palaceLv", 2);
  auto suite = (*i->buildings)[add("BlackSuite", 2)], office = (*i->buildings)[bank];
  auto first = db()["civilizations"]["civilization1"];
  Training::Amounts soldiers{};
  soldiers[UnitType::heavyInfantry] = 1000;
  const std::pair<const char*, std::function<int64_t()>> cases[] = {
      {"trainMoneyBuff", [&] { return i->training->getTrainCost(soldiers).money; }},
      {"trainTSBuff", [&] { return i->training->getTrainCost(soldiers).timeSand; }},
      {"trainSpyTSBuff", [&] { return i->spies->getTrainCost(1).timeSand; }},
      {"trainSpyMaterialBuff", [&] { return i->spies->getTrainCost(1).material; }},
      {"spyMarchTimeBuff",
       [&] {
         suite.SetField("marching", false);
         suite.SetField("currentAmount", 1);
         i->spies->march();
         return i->spies->getMarchCountdownTime() / secondMs;
       }},
      {"evolveTimeBuff",
       [&] {
         first.SetField("upgrading", false);
         info()["civilizationRes"].SetField("curPoints", 5000);
         i->civilizations->evolve(1);
         return i->civilizations->getCountdown(1) / secondMs;
       }},
      {"alchemyTimeBuff", [&] {
         office.SetField("printing", false);
         i->production->print(bank);
         return (office["harvestTime"].n() - now) / secondMs;
       }}};
  i->king->checkKingSlotUnlock();
  info()["king"]["policy"].SetField("cnCiv", XSONObject::obj({{"mainLv", 25}, {"attachLv", 5}}));
  for (const auto& [policy, cost] : cases) {
    info()["king"]["policy"]["cnCiv"].SetField("attachBuffType", policy);
    i->king->changeSlotData("policy", 0, "");
    const auto full = cost();
    i->king->changeSlotData("policy", 0, "cnCiv");
    const auto percent = i->king->getBuff(King::Attr::attach, "policy", "cnCiv").percent;
    EXPECT_GT(full * percent, 100) << policy;
    EXPECT_NEAR(double(cost()), double(full * (100 - percent)) / 100, 1) << policy;
  }
}

TEST_F(KingsAdvantages, DrawAnotherAttributeForGems) {
  const auto gems = info()["gem"].n(), price = db()["gameSettings"]["policyConfig"]["randomBuffPrice"].n();
  i->king->gemRequestRandomAdvantageAttr("policy", "cnCiv");
  EXPECT_FALSE(i->gemOffers->shown());  // its level is too low
  provide(attach, "cnCiv");
  EXPECT_FALSE(i->king->upgrade(attach, "policy", "cnCiv"));
  king()["policy"]["cnCiv"].SetField("mainLv", 6);
  i->king->gemRequestRandomAdvantageAttr("policy", "cnCiv");
  EXPECT_TRUE(i->gemOffers->doGemUsage());
  EXPECT_EQ(info()["gem"].n(), gems - price);
  EXPECT_NE(i->king->getBuff(attach, "policy", "cnCiv").name, "");

  provide(attach, "cnCiv");
  EXPECT_TRUE(i->king->upgrade(attach, "policy", "cnCiv"));
  i->king->gemRequestFinishAdvantageUpgrading(attach, "policy", "cnCiv");
  EXPECT_TRUE(i->gemOffers->doGemUsage());
  EXPECT_EQ(i->king->getAttrLv(attach, "policy", "cnCiv"), 2);
}

TEST_F(KingsAdvantages, MissingGoodsCanBeBoughtForGems) {
  auto rates = db()["gameSettings"]["shopControl"]["gemAddon"];
  rates.SetField("sceptreWhite", 30);
  rates.SetField("kingItemWhite", 50);
  const auto next = i->king->getUpgrade(main, "policy", "cnCiv");
  provide(main, "cnCiv");
  i->king->gemRequestKingAdvantageMainAttrBuy("policy", "cnCiv");
  EXPECT_FALSE(i->gemOffers->shown());
  king().SetField("sceptreWhite", next.goods[0].needed - 1);
  king()["policyItems"].SetField(next.goods[1].id + "White", next.goods[1].needed - 5);
  i->king->gemRequestKingAdvantageMainAttrBuy("policy", "cnCiv");
  EXPECT_EQ(i->gemOffers->shown()->price, 1 + 2);
  EXPECT_TRUE(i->gemOffers->doGemUsage());
  EXPECT_TRUE(i->king->upgrade(main, "policy", "cnCiv"));
}

TEST_F(KingsAdvantages, AnUpgradeWithoutAnIdEnds) {
  king()["equipment"].SetField("upgrading", true);
  pass(1);
  EXPECT_FALSE(i->king->isUpgrading("equipment"));
}

TEST_F(KingsAdvantages, TradeTheirGoodsInWholeGroups) {
  db()["gameSettings"]["policyConfig"].SetField("exchangeRate", 3);
  auto goods = king()["policyItems"];
  goods.SetField("woodWhite", 11);
  goods.RemoveField("woodGreen");  // the player never had any
  EXPECT_EQ(i->king->getStock("policy", "wood", "Green"), 0);
  const auto trade = [&](const char* from, int64_t count, const char* to) {
    return i->king->exchangeItem("policy", "wood", from, count, to);
  };
  EXPECT_TRUE(trade("White", 50, "Green"));  // more than there are
  EXPECT_EQ(goods["woodWhite"].n(), 2);
  EXPECT_EQ(goods["woodGreen"].n(), 3);
  EXPECT_FALSE(trade("White", 2, "Green"));
  EXPECT_FALSE(trade("Green", 2, "Green"));
  EXPECT_FALSE(trade("Green", -2, "White"));
  EXPECT_TRUE(trade("Green", 3, "Blue"));
  EXPECT_TRUE(trade("Blue", 1, "White"));
  EXPECT_EQ(goods["woodWhite"].n(), 11);

  // Sceptres have other rates, one for each way.
  db()["gameSettings"].SetField("sceptreUpRatio", 4);
  db()["gameSettings"].SetField("sceptreDownRatio", 2);
  king().SetField("sceptreWhite", 17);
  king().SetField("sceptreGreen", 0);
  EXPECT_TRUE(i->king->exchangeItem("sceptre", "sceptre", "White", 17, "Green"));
  EXPECT_EQ(king()["sceptreWhite"].n(), 1);
  EXPECT_TRUE(i->king->exchangeItem("sceptre", "sceptre", "Green", 4, "White"));
  EXPECT_EQ(king()["sceptreWhite"].n(), 1 + 8);
}

}  // namespace
}  // namespace game
