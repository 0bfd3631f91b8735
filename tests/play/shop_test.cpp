#include "rules/shop.h"

#include "engine/camera.h"
#include "rules/arena.h"
#include "rules/buildings.h"
#include "rules/gem_offers.h"
#include "rules/resources.h"
#include "rules/shields.h"
#include "tests/play/played.h"
#include "ui/popups.h"

namespace game {
namespace {

class Shops : public Played {
 protected:
  void open(const std::string& page) {
    if (!stage->find("shopUI")->isVisible()) {
      stage->tap("BtnShop");
      stage->step(16);
    }
    stage->tap(page + "Tab");
    stage->step(3);
  }
  void agree() {
    stage->step(16);  // what appears under a tap can be tapped only after 0.5 s
    stage->tap("confirmYes");
    stage->step(16);
  }
};

TEST_F(Shops, ShowAllTheirShelves) {
  for (const auto* player : {"settler", "emperor"}) {
    playAs(player);
    for (const auto* page : {"treasure", "resource", "shield", "arena", "item", "brotherhood"}) {
      open(page);
      picture(std::string("shop of the ") + player + " " + page);
    }
  }
}

TEST_F(Shops, SellForCoinsDownToTheLast) {
  playAs("emperor");
  i()->resources->incBroCoin(100 - db()["playerInfo"]["broCoin"].n());
  open("brotherhood");
  const auto material = db()["playerInfo"]["material"]["curPoints"].n();
  stage->tapRow("brotherhoodPage/shopList", 1, "buyButton");
  EXPECT_EQ(u()->popups->question(), "Material +20,000\nBuy it now for 100 brotherhood coins?");
  agree();
  EXPECT_EQ(db()["playerInfo"]["broCoin"].n(), 0);
  EXPECT_GT(db()["playerInfo"]["material"]["curPoints"].n(), material);
  stage->tapRow("brotherhoodPage/shopList", 1, "buyButton");  // grey by now
  EXPECT_EQ(u()->popups->question(), "");
  untilToast(i()->lng->getLocalizedText("CoinNotEnough"));
  i()->resources->incArenaCoin(500);
  open("arena");
  const auto gems = db()["playerInfo"]["gem"].n();
  stage->tapRow("arenaPage/shopList", 0, "buyButton");
  agree();
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems + 20);
  const auto money = db()["playerInfo"]["money"];
  money["curPoints"].SetNumber(money["maxPoints"].n() - 5000);
  stage->tapRow("arenaPage/shopList", 1, "buyButton");
  EXPECT_NE(u()->popups->question().find("the rest is lost"), std::string::npos) << u()->popups->question();
  picture("bought without room");
  const auto coins = db()["playerInfo"]["arena"]["arenaCoin"].n();
  auto shelf = db()["gameSettings"]["shopControl"]["arena"];
  const auto good = shelf["moneyArena"];
  shelf.RemoveField("moneyArena");  // the world stops selling it while the player reads
  agree();
  EXPECT_EQ(db()["playerInfo"]["arena"]["arenaCoin"].n(), coins);
  shelf.SetField("moneyArena", good);
}

// Some offers appear under the finger: the second tap must not accept them.
TEST_F(Shops, SellNothingToADoubleTap) {
  playAs("captain");
  open("resource");
  const auto gems = db()["playerInfo"]["gem"].n();
  for (const auto& store : stage->find("resourcePage")->children())
    for (const auto& good : store->find("shopList")->children()) {
      const auto at = engine::placeOnScreen(*good->find("buyButton"))->middle;
      for (int tap = 0; tap < 2; ++tap) stage->tapAt(at), stage->step(5);
      EXPECT_TRUE(i()->gemOffers->shown());
      i()->gemOffers->close();
      stage->step(10);
    }
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems);
}

// The button with the price appears close to the one that chose the item, and must work all the same.
TEST_F(Shops, SellTenThingsInARow) {
  playAs("emperor");
  i()->resources->incGem(100'000);
  open("item");
  stage->step(16);
  int sold = 0;
  for (int k = 0; k < 10; ++k) {
    const auto gems = db()["playerInfo"]["gem"].n();
    stage->tapRow("itemPage/shopList", 1, "buyButton");
    stage->step(10);
    stage->tap("buttonUseGem");
    stage->step(10);
    sold += db()["playerInfo"]["gem"].n() < gems;
  }
  EXPECT_EQ(sold, 10);
}

// Players can buy full stores, give them to the brotherhood, and change the coins for that into gems. They
// must get fewer gems than they have paid.
TEST_F(Shops, NeverTurnGemsIntoMoreGems) {
  playAs("emperor");
  const auto rates = db()["gameSettings"]["broControl"],
             back = db()["gameSettings"]["shopControl"]["brotherhood"]["gemBro"];
  for (const std::string kind : {"money", "material", "timeSand", "civilizationRes"}) {
    const auto store = db()["playerInfo"][kind]["maxPoints"].n();
    const auto points = store * rates[(kind == "civilizationRes" ? "civRes" : kind) + "Multi"].n();
    const auto coins = points / rates["donationPerCoin"].n();
    EXPECT_LT(coins * back["amount"].n() / back["price"].n(), i()->gemOffers->calcResourceToGem(store, kind))
        << kind;
  }
}

TEST_F(Shops, SellNoSecondShieldRightAfterTheFirst) {
  playAs("emperor");
  db()["battles"].SetField("shieldNextAvaiable", 0);
  open("shield");
  const auto sand = [&] { return db()["playerInfo"]["timeSand"]["curPoints"].n(); };
  const auto before = sand();
  const auto button = stage->find("shieldShelf/shopList")->below()[0]->find("buyButton")->get<Button>();
  db()["playerInfo"]["timeSand"]["curPoints"].SetNumber(0);
  stage->step(2);
  EXPECT_FALSE(button->usable());
  db()["playerInfo"]["timeSand"]["curPoints"].SetNumber(before);
  stage->step(2);
  stage->tapRow("shieldShelf/shopList", 0, "buyButton");
  stage->step(10);
  EXPECT_NE(u()->popups->question().find("next shield in 12 hours"), std::string::npos);
  picture("shield question");
  agree();
  EXPECT_LT(sand(), before - 7000);
  EXPECT_TRUE(stage->find("shieldCoverUI")->isVisible());
  picture("shields rest");
  const auto after = sand();
  i()->shields->addShieldTime(2);
  EXPECT_GE(sand(), after);
}

TEST_F(Shops, OpenOnTheShelfWithWhatAnUpgradeLacks) {
  playAs("settler");
  sidesMayDiffer = true;
  for (const auto& [id, record] : i()->buildings->all())
    if (record["type"].str() == "Palace") u()->popups->open("buildingUpgradeUI", id);
  const auto shelf = [&] {
    stage->step(10);
    stage->tap("buildingUpgradeUI/shopButton");
    stage->step(10);
    const bool hasMaterial = stage->find("resourcePage")->isVisible(),
               hasExperience = stage->find("itemPage")->isVisible();
    u()->popups->close();
    return hasMaterial ? "resources" : hasExperience ? "extras" : "";
  };
  db()["playerInfo"]["material"]["curPoints"].SetNumber(0);
  EXPECT_EQ(shelf(), "resources");
  db()["playerInfo"].SetField("prestige", 0);
  EXPECT_EQ(shelf(), "extras");
}

TEST_F(Shops, GiveTheTimeSandBackWhenOnlyTheServerKnowsOfAShield) {
  playAs("emperor");
  i()->shields->addShieldTime(2);
  heartbeat();
  db()["battles"].SetField("shieldNextAvaiable", 0);  // as on a machine that has not heard of it
  const auto before = db()["playerInfo"]["timeSand"]["curPoints"].n();
  i()->shields->addShieldTime(2);
  EXPECT_LT(db()["playerInfo"]["timeSand"]["curPoints"].n(), before);
  until([&] { return db()["playerInfo"]["timeSand"]["curPoints"].n() >= before; });
}

// The question tells that a package ends an upgrade, or that it is weaker than a bonus that counts already.
TEST_F(Shops, SayWhatAPackageCostsBesidesGems) {
  playAs("captain");
  const auto question = [&](const std::string& package) {
    for (const auto& good : i()->shop->goods("item"))
      if (good.package == package) i()->shop->tryBuy(good);
    stage->step(10);
    return stage->text("gemUsageUI/info");
  };
  const auto questionMentions = [&](const std::string& package, const std::string& loss) {
    return question(package).find(i()->lng->getLocalizedText(loss)) != std::string::npos;
  };
  db()["playerInfo"]["vip"].SetField("currentPoints", 100'000);
  EXPECT_FALSE(questionMentions("PalacePkgLv7", "EndsPalaceUpgrade"));
  for (const auto& [id, record] : i()->buildings->all())
    if (record["type"].str() == "Palace") {
      ASSERT_TRUE(i()->buildings->upgrade(id));
    }
  EXPECT_TRUE(questionMentions("PalacePkgLv7", "EndsPalaceUpgrade"));
  picture("a palace in place of an upgrade");
  stage->tap("buttonUseGem");
  EXPECT_EQ(db()["buildings"]["palaceLv"].n(), 7);

  EXPECT_FALSE(questionMentions("ReduceScrollTime2", "StrongerCounts"));
  stage->tap("buttonUseGem");
  EXPECT_TRUE(questionMentions("ReduceScrollTime", "StrongerCounts"));
  EXPECT_FALSE(questionMentions("ReduceScrollTime2", "StrongerCounts"));  // this one only lasts longer
  sidesMayDiffer = true;
}

TEST_F(Shops, TakeCoinsOnceForAllMachines) {
  playAs("emperor");
  i()->resources->incArenaCoin(150 - db()["playerInfo"]["arena"]["arenaCoin"].n());
  i()->shop->tryBuy(i()->shop->goods("arena")[1]);
  agree();
  const auto coins = [&] { return db()["playerInfo"]["arena"]["arenaCoin"].n(); };
  EXPECT_EQ(coins(), 50);
  i()->d->finishSaves();
  heartbeat();
  useMachine("another");
  playAs("emperor");
  EXPECT_EQ(coins(), 50);
}

TEST_F(Shops, LetSomePlayersChooseHowTheyPay) {
  playAs("emperor");
  sidesMayDiffer = true;
  auto edition = db()["gameSettings"]["googlePlayRevControl"]["warcity"];
  edition.SetField("payMode", 1);
  open("treasure");
  picture("two ways to gems");
  EXPECT_FALSE(stage->find("packages")->isVisible());
  stage->tap("byCard");
  stage->step(3);
  EXPECT_TRUE(stage->find("packages")->isVisible());
  edition.SetField("payMode", 4);
  stage->step(2);
  EXPECT_TRUE(stage->find("closedNotice")->isVisible());
}

TEST_F(Shops, OpenFromManyPlaces) {
  playAs("captain");
  const auto expectTreasure = [&](const char* door) {
    stage->step(12);
    EXPECT_TRUE(stage->find("treasurePage")->isVisible()) << door;
    u()->popups->closeAll();
    stage->step(2);
  };
  stage->step(2);
  const auto gauge = engine::placeOnScreen(*stage->find("UINormal/gem"))->middle;
  stage->tapAt(gauge);
  expectTreasure("the gauge");
  u()->open("kingChestUI");
  stage->step(12);
  stage->tapAt(gauge);
  expectTreasure("the gauge behind an open screen");
  u()->open("inventoryUI");  // so large that it covers the gauge
  u()->openOver("missionInfoUI");
  stage->step(12);
  stage->tapAt(gauge);
  stage->step(2);
  EXPECT_EQ(u()->popups->top()->name(), "missionInfoUI");
  u()->popups->closeAll();
  i()->resources->incGem(-db()["playerInfo"]["gem"].n());
  db()["playerInfo"]["money"].SetField("curPoints", 0);
  i()->gemOffers->gemRequestBuyResource("money", 100);
  stage->step(12);
  picture("too few gems");
  stage->tap("buttonBuyMore");
  EXPECT_FALSE(i()->gemOffers->shown());
  expectTreasure("too few gems");
}

}  // namespace
}  // namespace game
