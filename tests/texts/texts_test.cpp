#include "data/evolution_bonus.h"
#include "data/typed_text.h"
#include "rules/production.h"
#include "tests/rules/ruled.h"
#include "texts/battle_texts.h"
#include "texts/brotherhood_texts.h"
#include "texts/council_texts.h"
#include "texts/inventory_texts.h"
#include "texts/player_texts.h"
#include "texts/research_texts.h"
#include "texts/resource_texts.h"
#include "texts/unit_texts.h"

namespace game {
namespace {

// How the game's state is shown in English texts.
class Reads : public Ruled {
 protected:
  Reads() { i->production.make<Production>(); }
  // Buildings of these kinds and levels, the first one as number 1; a kind without a name is gone.
  void build(std::initializer_list<std::pair<const char*, int>> kinds) {
    auto section = db()["buildings"];
    int id = 0;
    for (const auto& [type, lv] : kinds) {
      section.RemoveField(std::to_string(++id));
      if (*type)
        section.SetField(
            std::to_string(id),
            XSONObject::obj({{"type", type}, {"lv", lv}, {"printing", false}, {"harvestTime", 0}}));
    }
    section.SetField("buildingCount", id);
  }
  void setRow(const char* kind, int lv, const char* column, int64_t value) {
    i->buildings->row(kind, lv).SetField(column, value);
  }
  PlayerTexts player;
  ResourceTexts resource;
  ResearchTexts research;
};

TEST_F(Reads, WhatTheCityYields) {
  build({{"Bank", 1}, {"Bank", 2}, {"", 0}, {"Bank", 0}, {"Palace", 1}});
  setRow("Bank", 1, "auto", 10);
  setRow("Bank", 2, "auto", 15);
  setRow("Palace", 1, "auto", 2);
  EXPECT_EQ(resource.getCurrentProduction("money"), "+1,500/h");
  info()["money"].SetField("doubleUntil", now);
  EXPECT_EQ(resource.getCurrentProduction("money"), "+3,000/h");
  EXPECT_EQ(resource.getCurrentProduction("timeSand"), "+7,200/h");
  EXPECT_EQ(resource.getCurrentProduction("material"), "+0/h");

  info()["money"].SetField("curPoints", 0);
  info()["money"].SetField("maxPoints", 5000);
  EXPECT_EQ(resource.getCurrentDetail("money"), "0/5,000");
}

TEST_F(Reads, WhatBonusesAddToTheYield) {
  i->bm->refresh();
  EXPECT_EQ(resource.getBoostTotalText("money"), "All bonuses 0%");
  db().SetField("councils",
                XSONObject::Parse(R"({"current":{"policies":{"policy10":{"status":1,"funcNum":10}}}})"));
  i->bm->refresh();
  info()["material"].SetField("doubleUntil", now);
  EXPECT_EQ(resource.getBoostTotalText("material"), "All bonuses 110%");
  EXPECT_EQ(resource.getSCBoostText("material"), "Council +10%");
  info()["material"].SetField("doubleUntil", 0);
  db()["councils"]["current"]["policies"]["policy10"].SetField("funcNum", 4);
  info().SetField("thronePositions", XSONObject::obj({{"a throne", "lord"}}));
  db()["gameSettings"].SetField("RTSPositions", XSONObject::Parse(R"({"lord":{"material":60}})"));
  i->bm->refresh();
  EXPECT_EQ(resource.getBoostTotalText("material"), "All bonuses 64%");
  for (const auto& [left, reads] : {std::pair{7'509'000, "200% Boost time left: 2:5:9"},
                                    {-500, "200% Boost time left: 0:0:0"},
                                    {-1000, "No boost"}}) {
    info()["timeSand"].SetField("doubleUntil", now + left);
    EXPECT_EQ(resource.getBoostCountdownText("timeSand"), reads);
  }
}

TEST_F(Reads, WhatIsLearnt) {
  auto strategy = db()["strategies"]["WaterBait"];
  for (const auto& [raw, strength, effect] :
       {std::tuple{0, "0", "0.0%"}, {100, "100", "83.3%"}, {1500, "1,500", "375.0%"}}) {
    strategy.SetField("raw", raw);
    EXPECT_EQ(research.getStrategyStrength("WaterBait"), strength);
    EXPECT_EQ(research.getStrategyStrengthEffect("WaterBait"), effect);
  }
  EXPECT_EQ(research.getStrategyUpgradeCountdownWithName(), "No new strategy");
  strategy.SetField("upgrading", true);
  strategy.SetField("upgradeUntil", now + 3'600'000);
  EXPECT_EQ(research.getStrategyUpgradeCountdownWithName(), "River bait 1:0:0");
  EXPECT_EQ(research.getStrategyShowName("Volcano"), "");

  EXPECT_EQ(research.getCivilizationCountdownWithName(), "No research");
  for (const char* civilization : {"civilization12", "civilization3"}) {
    db()["civilizations"][civilization].SetField("upgrading", true);
    db()["civilizations"][civilization].SetField("upgradeUntil", now + 3'600'000);
  }
  EXPECT_EQ(research.getCivilizationCountdownWithName(), "Farming 1:0:0");
}

TEST_F(Reads, WhatABankPrints) {
  build({{"Bank", 1}, {"Bank", 0}, {"Camp", 1}});
  setRow("Bank", 1, "print", 1000);
  setRow("Bank", 10, "print", 4000);
  auto bank = (*i->buildings)["1"];
  const auto none = (*i->buildings)["2"], camp = (*i->buildings)["3"];
  EXPECT_EQ(resource.getBankPrintProduction(bank), "1,000/4h");
  EXPECT_EQ(resource.getBankPrintProduction(none), "0/4h");
  EXPECT_EQ(resource.getBankPrintProductionProcess(bank), 0.25f);
  EXPECT_EQ(resource.getBankPrintProductionProcess(camp), 0);

  EXPECT_EQ(resource.getBankPrintTimeLeft(bank), "Not printing");
  bank.SetField("printing", true);
  bank.SetField("harvestTime", now + 3'600'000);
  EXPECT_EQ(resource.getBankPrintTimeLeft(bank), "Printing 1:0:0");
  EXPECT_EQ(resource.getBankPrintProcess(bank), 0.75f);
  bank.SetField("harvestTime", now);
  EXPECT_EQ(resource.getBankPrintProcess(bank), 1);
}

TEST_F(Reads, NamesAndPicturesOfResources) {
  EXPECT_EQ(resource.getResourceIcon("stamina"), "stamina");
  EXPECT_EQ(resource.getResourceShowName("stamina"), "");
  EXPECT_EQ(resource.getResChestIcon("exp"), "none");
  EXPECT_EQ(resource.getResourceIcon("Money"), "none");
}

TEST_F(Reads, HowOftenABrotherhoodHasUsedAScroll) {
  const BrotherhoodTexts brotherhood;
  db().SetField("brotherhood", XSONObject::Parse(R"({"scrolls":{"scroll18":{"lv2Used":29,"lv2Count":0}},
                                                     "compoundScrolls":{"compoundScroll1":{"lv2Used":30,"lv2Count":1}}})"));
  const struct {
    const InventoryKind& kind;
    const char *id, *times;
    bool isBelowLimit, isInStock;
  } cases[] = {{scrollKind, "scroll18", "29/30", true, false},
               {compoundScrollKind, "compoundScroll1", "30/30", false, true},
               {itemKind, "item1", "0/0", true, false}};
  for (const auto& [kind, id, times, isBelowLimit, isInStock] : cases) {
    EXPECT_EQ(brotherhood.getBroScrollActiveTimes(kind, id, 2), times);
    EXPECT_EQ(brotherhood.getBroScrollActiveTimesCheck(kind, id, 2), isBelowLimit) << id;
    EXPECT_EQ(brotherhood.getBroScrollActiveStorageCheck(kind, id, 2), isInStock) << id;
  }
}

TEST_F(Reads, HowOftenThePlayerHasUsedAScroll) {
  const InventoryTexts inventory;
  auto scroll = db()["scrolls"]["scroll18"];
  const struct {
    int lv, used, count;
    const char* times;
    bool isBelowLimit, isInStock;
  } cases[] = {{2, 4, 0, "<color=#005C00>4/5</color>", true, false},
               {2, 5, 1, "<color=#A12727>5/5</color>", false, true},
               {5, 1, 0, "<color=#005C00>1/2</color>", true, false},
               {5, 2, 0, "<color=#A12727>2/2</color>", false, false},
               {6, 1, 0, "<color=#A12727>1/0</color>", true, false}};
  for (const auto& [lv, used, count, times, isBelowLimit, isInStock] : cases) {
    scroll.SetField("lv" + std::to_string(lv) + "Used", used);
    scroll.SetField("lv" + std::to_string(lv) + "Count", count);
    EXPECT_EQ(inventory.getScrollActiveTimes(scrollKind, "scroll18", lv), times);
    EXPECT_EQ(inventory.getScrollActiveTimesCheck(scrollKind, "scroll18", lv), isBelowLimit) << times;
    EXPECT_EQ(inventory.getScrollActiveStorageCheck(scrollKind, "scroll18", lv), isInStock) << times;
  }
  EXPECT_EQ(inventory.getScrollActiveTimes(itemKind, "item1", 1), "<color=#A12727>0/0</color>");
}

TEST_F(Reads, WhatVipLevelsBring) {
  info()["vip"].SetField("currentPoints", 100'000);
  EXPECT_EQ(player.getVIPTitle(), "VIP Lv. 10");
  EXPECT_EQ(player.getVIPDescAfterCurrentLv(10),
            "You keep all that the lower levels gave you. VIP points to the level "
            "after it: <color=#1BE800FF>0</color>");
  EXPECT_EQ(player.getVIPDescAfterCurrentLv(11), "You keep all that the lower levels gave you.");
  const auto lines = player.getVIPPerkDescsByLv(3);
  EXPECT_EQ(lines[2], "A shield of <color=#005C00>8</color> hours in the shop");
  EXPECT_EQ(player.getVIPPerkDescsByLv(2)[2], "");
}

TEST_F(Reads, ShieldsAndStamina) {
  db()["battles"].SetField("protectUntil", now);
  EXPECT_EQ(player.getShieldCountdown(), "Not active");
  EXPECT_EQ(player.getShieldAvaiableCountdown(), "");
  db()["battles"].SetField("shieldNextAvaiable", now + 1'800'000);
  EXPECT_EQ(player.getShieldAvaiableCountdown(), "0:30:0");
  info()["pvpData"].SetField("currentStamina", 25);
  EXPECT_EQ(player.getStaminaInfo(), "25/100  (+1/6min)");
  EXPECT_EQ(player.getStaminaPercent(), 0.25f);
  EXPECT_EQ(PlayerTexts::getPlayerLvByPrestige(1800), "3");
  EXPECT_EQ(PlayerTexts::getHonorSection(i->honor->getHonorStages().back()), "5800+");
  EXPECT_EQ(PlayerTexts::getHonorSection(i->honor->getHonorGroups().front()), "0 - 599");
}

TEST_F(Reads, WhatTheCouncilBrings) {
  db().SetField("councils", XSONObject::Parse(R"({"current":{"shopBuff":12,"policies":{"activeBuffPolicy":"",
    "policy4":{"status":1,"funcNum":9},"policy8":{"status":1,"funcNum":2},"policy14":{"status":0,"funcNum":0}}}})"));
  const CouncilTexts council;
  EXPECT_EQ(council.getMissionTitle(4), getLightRedText("Legend") + " Solo Mission");
  EXPECT_EQ(council.getMissionTitle(8), getLightRedText("Silver") + " Brotherhood Mission");
  EXPECT_EQ(council.getMissionTitle(14), "Nation Mission");
  EXPECT_EQ(council.getCouncilTotalShopBuff(), "12%");
  EXPECT_EQ(council.getCouncilTotalWWBuff(), "0%");
  EXPECT_EQ(council.getCouncilWWBuff(), "0.0%");
}

// A name that the battle itself gives the defender takes precedence over the player's.
TEST_F(Reads, WhoWasFought) {
  const BattleTexts battles;
  const auto attackNews = [&](const char* mode, const char* defender) {
    return battles.getAttackNews(
        XSONObject::Parse(std::string(R"({"stars":1,"defenderName":"Bob","mode":")") + mode +
                          R"(","defenderPlayerInfo":)" + defender + "}"));
  };
  EXPECT_EQ(attackNews("arena", "{}"), "You have taken the place of Bob.");
  EXPECT_EQ(attackNews("arena", R"({"battleID":"The guard"})"), "You have taken the place of The guard.");
  const auto campaignWon = "Won: " + i->lng->getLocalizedText("battle1Name");
  EXPECT_EQ(attackNews("campaign", R"({"battleID":"battle1"})"), campaignWon);
  const auto onlyNamed = XSONObject::Parse(R"({"stars":1,"mode":"campaign","defenderName":"battle1"})");
  EXPECT_EQ(battles.getAttackNews(onlyNamed), campaignWon);
}

TEST_F(Reads, WhatThePlayerOwns) {
  InventoryTexts inventory;
  u->resourceTexts.make<ResourceTexts>();
  u->unitTexts.make<UnitTexts>();
  const auto reads = [&](auto... what) {
    const auto look = inventory.getLook(what...);
    return look.picture + ", " + look.quality + ", " + look.name;
  };
  EXPECT_EQ(reads("policyItem", "wood", "Green"), "woodK, Green, Wood");
  EXPECT_EQ(reads(Reward{RewardKind::pearl, 1, "pearl"}), "pearlK, Yellow, Pearl");
  EXPECT_EQ(reads("arenaCoin"), "arenaCoin, , Arena coins");
  EXPECT_EQ(reads("item", "item1"), "Parchment, , Parchment (Item)");
  db()["CompoundScrolls"]["compoundScroll3"].SetField("scrollName", "Old Guard");
  EXPECT_EQ(reads("scroll", "compoundScroll3"), "Old Guard2, , Chariot's legacy (Scroll)");

  db()["Scrolls"]["scroll18"].SetField("atk", 600);
  EXPECT_EQ(inventory.getScrollAttrBonus(scrollKind, "scroll18", 2, "atk"), "+1,200");
  EXPECT_EQ(inventory.getScrollAttrBonus(scrollKind, "scroll18", 2, "miss"), "");
  EXPECT_EQ(inventory.getPlayerItemTitle("allHealth7Day"), "All units Bonus");
  EXPECT_EQ(inventory.getPlayerItemDesc("cavalryAtk1Day"),
            "Cavalry " + getRedText("Attack") + " + " + getGreenText("20") + "%, 1 d");
  EXPECT_NE(inventory.getKingAdvantageAttachAttrDesc("policy", "cnCiv").find("locked"), std::string::npos);
}

// The bonus that the academy shows is the one that the units get.
TEST_F(Reads, WhatACivilizationGivesUnits) {
  const std::map<size_t, std::string> names{
      {1, "Heavy infantry"}, {4, "Units on land"}, {5, "Units on land and at sea"}, {6, "All units"}};
  for (int64_t civilization = 1; civilization <= 37; ++civilization) {
    auto units = XSONObject::obj();
    for (const auto type : unitTypeNames) units.SetField(type, XSONObject::obj());
    addEvolutionBonus(units, civilization);
    std::set<std::string> stronger;
    std::string gain;
    for (const auto& [type, unit] : units)
      for (const auto& [attribute, added] : unit) {
        stronger.insert(std::string(type));
        gain = i->lng->getLocalizedText(attribute) + " +" + std::to_string(added.n());
      }
    EXPECT_EQ(research.getCivilizationBonus(civilization),
              stronger.empty() ? "" : names.at(stronger.size()) + ": " + gain)
        << civilization;
  }
}

}  // namespace
}  // namespace game
