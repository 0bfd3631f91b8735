#include "data/durations.h"
#include "server/sample/settings.h"

namespace game::server {
namespace {

// Items that strengthen units for a day or a week, boxes and the shadow card.
XSONObject items() {
  auto all = obj();
  int order = 0;
  for (const auto& name : timedItems) {
    const bool attack = name.find("Atk") != name.npos, week = name.ends_with("7Day"),
               every = name.starts_with("all");
    const auto scope = name.substr(0, name.size() - (attack ? 7 : 10));
    all.SetField(name, obj({{"type", "unitBuff"},
                            {"subType", attack ? "atk" : "health"},
                            {"scope", scope},
                            {"buffEffect", week ? 10 : 20},
                            {"time", week ? 7 * daySeconds : daySeconds},
                            {"inShop", every},
                            {"shopOrder", ++order},
                            {"gemPrice", (week ? 150 : 50) * (every ? 2 : 1)}}));
  }
  add(all, {{"box1", obj({{"type", "treasureBox"}, {"subType", "kingship"}})},
            {"box2", obj({{"type", "treasureBox"}, {"subType", "scrollItem"}})},
            {"box3", obj({{"type", "treasureBox"}, {"subType", "scrollItem"}})}});
  fill(all, {"ShadowCard", "shadowCard"},
       obj({{"type", "shadowCard"},
            {"inShop", false},
            {"gemPriceRatio", 20},
            {"gemPriceMax", 500},
            {"gemPriceExpeditionMax", 200}}));
  return all;
}

XSONObject secondItems() {
  auto all = each(together(advancedItems, {"PalacePkgLv5", "PalacePkgLv7", "PalacePkgLv9"}), [](int n) {
    return obj({{"inShop", true},
                {"minVersion", 1},
                {"shopOrder", n},
                {"time", daySeconds},
                {"effect", 20},
                {"palaceRatio", 50},
                {"normalPrice", 200},
                {"gemPrice", 100}});
  });
  all["StaminaLimit"].SetField("effect", 50);
  for (const char* second : {"ReduceScrollTime2", "ReduceWWTS2"}) all[second].SetField("effect", 30);
  for (const char* doubled : {"DoubleGold", "DoubleMaterial"}) all[doubled].SetField("effect", 100);
  // Items that save a little cost about as much as they save a player who plays all day.
  for (const auto& [saving, gems] : {std::pair{"ReduceBuildingTime", 10},
                                     {"ReduceScrollTime", 10},
                                     {"ReduceScrollTime2", 15},
                                     {"ReduceWWTS", 2},
                                     {"ReduceWWTS2", 3}})
    add(all[saving], {{"normalPrice", 2 * gems}, {"gemPrice", gems}});
  // Stamina and palace packages cost the same at every level of the palace.
  add(all["StaminaLimit"], {{"palaceRatio", 0}, {"normalPrice", 50}, {"gemPrice", 25}});
  for (const auto& [level, gems] : {std::pair{5, 200}, {7, 600}, {9, 1500}})
    add(all["PalacePkgLv" + std::to_string(level)],
        {{"vipLv", level / 2}, {"palaceRatio", 0}, {"normalPrice", 2 * gems}, {"gemPrice", gems}});
  return all;
}

// In hundredths of each currency.
XSONObject prices(int dollarCents) {
  const int units = dollarCents + 1;  // $0.99 are nearly one
  return obj({{"USD", dollarCents},
              {"EUR", dollarCents},
              {"GBP", units * 4 / 5 - 1},
              {"JPY", units * 150},
              {"CNY", units * 7},
              {"RUB", units * 90}});
}

XSONObject package(std::string_view icon, std::string_view good, int64_t amount, int64_t price) {
  return obj({{"icon", icon}, {"goodType", good}, {"amount", amount}, {"price", price}});
}

XSONObject sceptres(int64_t amount, int64_t price, const std::string& quality) {
  auto goods = package("sceptre" + quality, "sceptre", amount, price);
  add(goods, {{"goodQuality", quality}, {"bg", quality}});
  return goods;
}

}  // namespace

XSONObject shopSettings() {
  struct Treasure {
    const char* name;
    int gems, cents, gold;
  };
  constexpr Treasure treasures[] = {{"small", 100, 99, 60},
                                    {"mid", 550, 499, 300},
                                    {"big", 1200, 999, 600},
                                    {"super", 2500, 1999, 1200},
                                    {"mega", 6500, 4999, 3000}};
  auto treasure = obj(), shop = obj();
  for (const auto& t : treasures) {
    const std::string name(t.name);
    treasure.SetField(
        name + "GemPkg",
        obj({{"icon", name + "GemPkg"}, {"goodType", "gem"}, {"gem", t.gems}, {"prices", prices(t.cents)}}));
    if (name != "mega") shop.SetField(name + "_pkg", obj({{"gold", t.gold}}));
  }
  auto resource = obj();
  for (const auto& [name, good] : {std::pair{"money", "money"},
                                   {"material", "material"},
                                   {"timeSand", "timeSand"},
                                   {"civRes", "civilizationRes"}}) {
    constexpr int refill[] = {10, 50, 100};
    for (int n = 1; n <= 3; ++n)
      resource.SetField(
          name + std::to_string(n),
          obj({{"icon", name + std::to_string(n)}, {"goodType", good}, {"refill", refill[n - 1]}}));
  }
  auto addon = byQuality("sceptre", {50, 200, 800, 3000, 12000});
  add(addon, byQuality("kingItem", {50, 200, 800, 3000, 12000}));
  add(shop, {{"treasure", treasure},
             {"resource", resource},
             {"item", obj({{"exp1", package("exp1", "exp", 500, 50)},
                           {"exp2", package("exp2", "exp", 2500, 200)},
                           {"exp3", package("exp3", "exp", 10000, 700)}})},
             {"arena", obj({{"gemArena", package("gem", "gem", 20, 200)},
                            {"moneyArena", package("money", "money", 20000, 100)},
                            {"materialArena", package("material", "material", 20000, 100)},
                            {"timeSandArena", package("timeSand", "timeSand", 5000, 150)},
                            {"civResArena", package("civRes", "civilizationRes", 2000, 150)}})},
             {"brotherhood", obj({{"gemBro", package("gem", "gem", 20, 1000)},
                                  {"materialBro", package("material", "material", 20000, 100)},
                                  {"timeSandBro", package("timeSand", "timeSand", 5000, 150)},
                                  {"sceptreWhiteBro", sceptres(10, 100, "White")},
                                  {"sceptrePurpleBro", sceptres(1, 800, "Purple")}})},
             {"vipBonus", 10},
             {"firstPurchaseBonus", 100},
             {"gemAddon", addon},
             {"webPay", ""}});
  return obj({{"itemControl", items()},
              {"itemControlV2", secondItems()},
              {"shopControl", shop},
              // What one edition of the client, by its id, may show.
              {"googlePlayRevControl", obj({{"warcity", obj({{"versions", arr({"1.0"})},
                                                             {"mode", 0},
                                                             {"redirect", ""},
                                                             {"payMode", 3},
                                                             {"minVIPLv", 1},
                                                             {"allowWebPay", false}})}})}});
}

}  // namespace game::server
