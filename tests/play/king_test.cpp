#include "rules/king.h"

#include "data/name_lists.h"
#include "engine/button.h"
#include "rules/production.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "tests/play/played.h"
#include "ui/popups.h"
#include "ui/toasts.h"

namespace game {
namespace {

// The king's screen, from a tap on it to what is stored.
class KingPlayed : public Played {
 protected:
  void openKing(const std::string& name) {
    playAs(name);
    stage->tap("BtnMajesty");
    stage->step(10);
  }
  void tapRow(const std::string& list, size_t row, const std::string& part = "") {
    stage->tapRow(list, row, part);
    stage->step(10);
  }
  void tap(const std::string& name) {
    stage->tap(name);
    stage->step(10);
  }
  Ref<Object> card(size_t number, const std::string& page = "policyPage") {
    return stage->find(page + "/advantageList")->children()[number];
  }
  bool isUsable(const std::string& name) { return stage->find(name)->get<Button>()->usable(); }
  int64_t gems() { return db()["playerInfo"]["gem"].n(); }
  void setStock(const std::string& good, int64_t count) {
    db()["playerInfo"]["king"]["policyItems"][good].SetNumber(count);
    i()->sync->setKingData();
  }
  King& king() { return *i()->king; }
};

TEST_F(KingPlayed, SlotsAreFilledMovedAndBought) {
  openKing("captain");
  const std::string slots = "policyPage/slotList", cards = "policyPage/advantageList";
  const auto isOffered = [&] { return card(0)->find("chooseButton")->isVisible(); };
  tapRow(slots, 0);
  EXPECT_TRUE(isOffered());
  picture("king chooses");
  tapRow(slots, 0);
  EXPECT_FALSE(isOffered());
  tapRow(slots, 0);
  tapRow(cards, 0, "chooseButton");
  EXPECT_EQ(king().getSlotID("policy", 0), "cnCiv");
  EXPECT_FALSE(isOffered());
  tapRow(slots, 0);
  EXPECT_FALSE(isOffered());  // the policy is in this slot already
  tapRow(slots, 1);
  tapRow(cards, 0, "chooseButton");
  EXPECT_EQ(king().getSlotID("policy", 0) + "|" + king().getSlotID("policy", 1), "|cnCiv");

  const auto unlocked = king().getKingUnlockedSlotCount("policy");
  const auto buy = [&] {
    tapRow(slots, stage->find(slots)->children().size() - 1);
    stage->step(5);
    tap("confirmYes");
  };
  i()->resources->incGem(199 - gems());
  buy();
  EXPECT_EQ(king().getKingUnlockedSlotCount("policy"), unlocked);
  i()->resources->incGem(1);
  buy();
  EXPECT_EQ(king().getKingUnlockedSlotCount("policy"), unlocked + 1);
  EXPECT_EQ(gems(), 0);
}

TEST_F(KingPlayed, APolicyRisesToTheNextQuality) {
  openKing("emperor");
  const auto yield = i()->production->getProduction("money");
  db()["playerInfo"]["king"]["policy"]["cnCiv"].SetField("mainLv", 5);
  setStock("woodGreen", 0);
  setStock("cottonGreen", 0);
  setStock("stoneGreen", 0);
  setStock("cerealsGreen", 0);
  stage->step();
  tapRow("policyPage/advantageList", 0, "upgradeButton");
  stage->step(5);
  expectTextsFit("the upgrade of a policy");
  EXPECT_FALSE(isUsable("mainUpgradeButton"));
  const auto paid = gems();
  tap("mainBuy");
  stage->step(16);  // what appears under a tap can be tapped only after 0.5 s
  tap("buttonUseGem");
  EXPECT_LT(gems(), paid);
  picture("king upgrade");
  tap("mainUpgradeButton");
  EXPECT_EQ(u()->popups->top()->name(), "kingUI");
  EXPECT_TRUE(card(0)->find("running")->isVisible());
  EXPECT_FALSE(card(1)->find("upgradeButton")->get<Button>()->usable());
  EXPECT_TRUE(stage->find("oneAdvantage")->isVisible());
  pictures("one policy at a time");
  tap("kingUI/equipmentTab");
  EXPECT_FALSE(stage->find("oneAdvantage")->isVisible());
  tapRow("equipmentPage/advantageList", 1, "upgradeButton");
  EXPECT_EQ(u()->popups->top()->name(), "kingUpgradeUI");
  u()->close();

  pass(king().getUpgradeCountdown(King::Attr::main, "policy") / 1000 + 1);
  until([&] { return !king().isUpgrading(King::Attr::main, "policy", "cnCiv"); });
  EXPECT_EQ(king().getQuality("policy", "cnCiv"), "Green");
  EXPECT_GT(i()->production->getProduction("money"), yield);

  heartbeat();
  expectAgreement();

  // Missing goods are also sold while the palace is too low.
  sidesMayDiffer = true;
  db()["playerInfo"]["king"]["policy"]["cnCiv"].SetField("mainLv", 20);
  for (const auto& good : policyItems) setStock(good + "Orange", 0);
  db()["buildings"]["palaceLv"].SetNumber(5);
  tap("kingUI/policyTab");
  tapRow("policyPage/advantageList", 0, "upgradeButton");
  EXPECT_TRUE(stage->find("mainBuy")->isVisible());
  EXPECT_FALSE(isUsable("mainUpgradeButton"));
}

TEST_F(KingPlayed, AnExtraBonusIsUnlockedAndUpgraded) {
  openKing("emperor");
  tap("kingUI/equipmentTab");
  tapRow("equipmentPage/advantageList", 0, "upgradeButton");  // an equipment of a low level
  EXPECT_FALSE(stage->find("attachUnlockButton")->isVisible());
  picture("king veiled");
  u()->close();
  stage->step(3);
  const auto before = gems();
  tapRow("equipmentPage/advantageList", 2, "upgradeButton");
  tap("attachUnlockButton");
  stage->step(5);
  tap("buttonUseGem");
  EXPECT_EQ(gems(), before - 20);
  EXPECT_FALSE(king().getBuff(King::Attr::attach, "equipment", "billowTomahawk").name.empty());
  picture("king drawn");
  tap("attachUpgradeButton");
  EXPECT_TRUE(king().isUpgrading(King::Attr::attach, "equipment", "billowTomahawk"));
  pass(king().getUpgradeCountdown(King::Attr::attach, "equipment") / 1000 + 1);
  until([&] { return !king().isUpgrading(King::Attr::attach, "equipment", "billowTomahawk"); });
  EXPECT_EQ(king().getAttrLv(King::Attr::attach, "equipment", "billowTomahawk"), 2);
  heartbeat();
  EXPECT_EQ(differences("buff", onServer()["playerInfo"]["equipmentBuff"],
                        king().getKingAdvantageFullBuff("equipment")),
            "");
}

TEST_F(KingPlayed, GoodsAreExchangedInWholeGroups) {
  openKing("emperor");
  setStock("woodWhite", 12);
  const auto green = king().getStock("policy", "wood", "Green");
  tap("kingUI/goodsTab");
  tapRow("goodsPage/policy/itemList", 0);
  stage->step(5);
  const auto choose = [&](const char* count) {
    stage->type("kingItemExchangeUI/count/number", count);
    stage->step(2);
    return stage->text("kingItemExchangeUI/count/number");
  };
  const auto target = [&] { return stage->find("kingItemExchangeUI/itemList")->children()[0]; };
  EXPECT_EQ(choose("0"), "0");
  EXPECT_FALSE(target()->find("exchangeButton")->get<Button>()->usable());
  EXPECT_EQ(choose("9999"), "12");
  picture("king exchange");
  tapRow("kingItemExchangeUI/itemList", 0, "exchangeButton");
  EXPECT_EQ(king().getStock("policy", "wood", "White"), 2);
  EXPECT_EQ(king().getStock("policy", "wood", "Green"), green + 2);
  EXPECT_EQ(u()->popups->top()->name(), "kingUI");

  stage->pass(10);
  const auto goods = stage->find("goodsPage/policy/itemList")->children();
  for (size_t k = 0; k < goods.size(); ++k)
    if (goods[k]->find("itemName")->get<Text>()->text() == "Pearl") {
      tapRow("goodsPage/policy/itemList", k);
      break;
    }
  ASSERT_TRUE(u()->toasts->shown());
  EXPECT_EQ(u()->toasts->shown()->tone, Tone::bad);
  EXPECT_EQ(u()->popups->top()->name(), "kingUI");
}

}  // namespace
}  // namespace game
