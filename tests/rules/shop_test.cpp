#include "rules/shop.h"

#include "data/analysis.h"
#include "engine/services.h"
#include "rules/gem_offers.h"
#include "rules/player_items.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Shopping : public Ruled {
 protected:
  std::optional<Good> find(std::string_view shelf, std::string_view package) {
    for (const auto& good : i->shop->goods(shelf))
      if (good.package == package) return good;
    return std::nullopt;
  }
  void buy(std::string_view package) {
    info().SetField("gem", 1000);
    i->shop->tryBuy(find("item", package).value());
    i->gemOffers->doGemUsage();
  }
  int64_t until(const char* package) { return info()["advancedBuff"][package].n(); }
};

TEST_F(Shopping, PackagesWorkAtOnceAndAreExtendedWhileActive) {
  constexpr int64_t day = 24 * 3'600'000;
  for (const auto& [package, store] : {std::pair{"DoubleGold", "money"}, {"DoubleMaterial", "material"}})
    for (int days = 1; days <= 2; ++days) {
      buy(package);
      EXPECT_EQ(until(package), now + days * day);
      EXPECT_EQ(info()[store]["doubleUntil"].n(), now + days * day);
    }
  EXPECT_LT(info()["gem"].n(), 1000);
  i->d->serverTime += 5 * day;
  buy("DoubleGold");
  EXPECT_EQ(until("DoubleGold"), now + 6 * day);
}

// Collects the analytics events of purchases, each with its label and value.
struct Heard : engine::Analytics {
  std::vector<std::string>& purchases;
  explicit Heard(std::vector<std::string>& all) : purchases(all) {}
  void start(std::string_view, std::string_view, const Properties&) override {}
  void event(std::string_view name, const Properties& properties) override {
    if (name.starts_with("gemBuy"))
      purchases.push_back(std::string(name) + " " + properties.at("eventLabel") + properties.at("value"));
  }
  void set(std::string_view, std::string_view) override {}
};

TEST_F(Shopping, PurchasesAreReportedToAnalytics) {
  std::vector<std::string> purchases, expected;
  auto before = std::exchange(engine::services().analytics, std::make_unique<Heard>(purchases));
  i->analysis->initAnalysis("", "");
  for (const auto& [event, package] : {std::pair("gemBuyItemV2 ", "DoubleGold"),
                                       {"gemBuyBuffItem ", "allAtk1Day"},
                                       {"gemBuyExp ", "exp3"}}) {
    expected.push_back(event + std::string(package) + "-" + std::to_string(find("item", package)->price));
    buy(package);
  }
  for (int k = 0; k < 40; ++k) i->analysis->sendNext();
  engine::services().analytics = std::move(before);
  EXPECT_EQ(purchases, expected);
}

TEST_F(Shopping, APalacePackageIsOnOfferUntilItsLevelIsReached) {
  info()["vip"].SetField("currentPoints", 100'000);
  db()["buildings"].SetField("palaceLv", 4);
  ASSERT_TRUE(find("item", "PalacePkgLv5"));
  buy("PalacePkgLv5");
  EXPECT_EQ(db()["buildings"]["palaceLv"].n(), 5);
  EXPECT_FALSE(find("item", "PalacePkgLv5"));
  EXPECT_TRUE(find("item", "PalacePkgLv7"));
  info()["vip"].SetField("currentPoints", 0);
  i->shop->tryBuy(*find("item", "PalacePkgLv7"));
  EXPECT_FALSE(i->gemOffers->shown());
}

TEST_F(Shopping, VIPsMayRaiseALongerShield) {
  EXPECT_EQ(i->shop->goods("shield").size(), 3u);
  info()["vip"].SetField("currentPoints", 100'000);
  const auto longest = i->shop->goods("shield").back();
  EXPECT_EQ(longest.amount, i->vip->getVIPShieldHour());
  EXPECT_GT(longest.amount, 12);
  EXPECT_EQ(longest.price, longest.amount * 3600);
}

TEST_F(Shopping, GoodsAreSortedAndUnknownOnesLeftOut) {
  auto settings = db()["gameSettings"];
  settings["itemControlV2"]["DoubleLoot"].SetField("shopOrder", -1);
  settings["itemControlV2"]["DoubleGold"].SetField("minVersion", 2);
  settings["itemControlV2"].SetField("Elixir", settings["itemControlV2"]["DoubleLoot"].clone());
  settings["shopControl"]["arena"].SetField(
      "sceptres", XSONObject::Parse(R"({"icon":"x","goodType":"sceptre","amount":1,"price":1})"));
  const auto items = i->shop->goods("item");
  EXPECT_EQ(items.front().package, "DoubleLoot");
  EXPECT_EQ(items.back().package, "exp3");
  EXPECT_FALSE(find("item", "DoubleGold"));
  EXPECT_FALSE(find("item", "Elixir"));
  EXPECT_FALSE(find("arena", "sceptres"));
}

TEST_F(Shopping, ARefillFollowsTheStore) {
  info()["money"].SetField("maxPoints", 1001);
  info()["money"].SetField("curPoints", 0);
  EXPECT_EQ(find("resource", "money2")->amount, 500);  // 500.5, rounded to the even neighbour
  info()["money"].SetField("curPoints", 997);
  EXPECT_EQ(find("resource", "money1")->obstacle, "ResouceFull");  // a tenth of the free room is below 1
  EXPECT_EQ(find("resource", "money3")->obstacle, "");
  EXPECT_EQ(find("arena", "moneyArena")->obstacle, "");  // there is room for a part of it
  info()["money"].SetField("curPoints", 1001);
  EXPECT_EQ(find("arena", "moneyArena")->obstacle, "ResouceFull");
  EXPECT_EQ(find("arena", "gemArena")->obstacle, "");
}

TEST_F(Shopping, TheBonusOnGemsIsRoundedToWholeGems) {
  info().SetField("midGemPkgPurchased", true);
  db().SetField("councils", XSONObject::Parse(R"({"current":{"shopBuff":7}})"));
  const auto gems = find("treasure", "midGemPkg").value();
  EXPECT_EQ(gems.amount, 550);
  EXPECT_EQ(gems.bonus, 38);  // of 38.5
  EXPECT_EQ(gems.bonusPercent, 7);
}

TEST_F(Shopping, TheSettingsDecideWhereGemsAreSold) {
  using enum Shop::Treasure;
  auto edition = db()["gameSettings"]["googlePlayRevControl"]["warcity"];
  i->r->settings.activeGoogleInternalID = "warcity";
  edition.SetField("minVIPLv", 2);
  const struct {
    int payMode, vipPoints, serverPayMode;
    Shop::Treasure way;
  } cases[] = {{0, 100, 999, normal}, {1, 50, 999, choice}, {1, 49, 999, normal},
               {2, 50, 999, vip},     {2, 49, 999, normal}, {3, 1, 999, vip},
               {4, 100, 999, none},   {0, 1, 3, vip},       {3, 100, 0, normal}};
  for (const auto& [payMode, vipPoints, serverPayMode, way] : cases) {
    edition.SetField("payMode", payMode);
    info()["vip"].SetField("currentPoints", vipPoints);
    info().SetField("serverPayMode", serverPayMode);
    EXPECT_EQ(i->shop->getTreasure(), way) << payMode << " " << vipPoints << " " << serverPayMode;
  }
  i->r->settings.clientVersion = "1.1";  // the edition does not list this version
  info().SetField("serverPayMode", 999);
  EXPECT_EQ(i->shop->getTreasure(), normal);
  edition.RemoveField("versions");
  EXPECT_EQ(i->shop->getTreasure(), normal);
  db()["gameSettings"].RemoveField("googlePlayRevControl");  // settings without editions
  EXPECT_EQ(i->shop->getTreasure(), normal);
}

}  // namespace
}  // namespace game
