#include "rules/rewards.h"

#include "tests/rules/ruled.h"

namespace game {
namespace {

class Wins : public Ruled {
 protected:
  XSONObject king() { return info()["king"]; }
  void limit(const char* family, const char* limits, int64_t most) {
    auto row = db()["gameSettings"][family][limits];
    for (const auto& [level, unused] : row) row.SetField(level, level == "th1" ? most : 0);
  }
};

TEST_F(Wins, AreBookedWhereTheyBelong) {
  const auto pay = [&](Reward reward) { return i->rewards->claimRewards({std::move(reward)}).size(); };
  pay({RewardKind::policyItem, 2, "wood", "Purple"});
  EXPECT_EQ(king()["policyItems"]["woodPurple"].n(), 2);
  EXPECT_EQ(king()["policy"]["dailyLoot"].n(), 250);
  pay({RewardKind::obsidian, 3, "obsidian"});
  EXPECT_EQ(king()["equipmentItems"]["obsidian"].n(), 3);
  EXPECT_EQ(king()["equipment"]["dailyObsidianLoot"].n(), 3);
  pay({RewardKind::sceptre, 4, "sceptre", "Blue"});
  EXPECT_EQ(king()["sceptreBlue"].n(), 4);
  EXPECT_EQ(king()["dailySceptreBlueLoot"].n(), 4);
  EXPECT_EQ(king()["totalSceptreBlueLoot"].n(), 4);
  const auto gems = info()["gem"].n(), copies = db()["scrolls"]["scroll20"]["lv1Count"].n();
  pay({RewardKind::gem, 7});
  EXPECT_EQ(info()["gem"].n(), gems + 7);
  pay({RewardKind::arenaCoin, 7});
  EXPECT_EQ(info()["arena"]["arenaCoin"].n(), 7);
  pay({RewardKind::scroll, 9, "scroll20"});
  EXPECT_EQ(db()["scrolls"]["scroll20"]["lv1Count"].n(), copies + 1);

  // Unknown ids are skipped; the rest is booked.
  const auto booked = i->rewards->claimRewards({{RewardKind::scroll, 1, "scroll999"}, {RewardKind::gem, 1}});
  ASSERT_EQ(booked.size(), 1u);
  EXPECT_EQ(i->rewards->onShow().size(), 1u);
  EXPECT_EQ(info()["gem"].n(), gems + 8);
  i->rewards->claimRewards({{RewardKind::scroll, 1, "scroll999"}});
  i->rewards->claimRewards({{RewardKind::gem, 2}});
  i->rewards->close();
  EXPECT_EQ(i->rewards->onShow().size(), 1u);  // the skipped reward has left no empty window
}

TEST_F(Wins, BoxesForVIPsBeginAtThreeStars) {
  for (const auto& [isVIP, levels] :
       {std::pair{false, std::set<std::string>{"star1", "star2", "star3", "star4"}},
        {true, {"star3", "star4", "star5"}}}) {
    std::set<std::string> drawn;
    for (int k = 0; k < 200; ++k) drawn.insert(Rewards::getBoxLevel(isVIP));
    EXPECT_EQ(drawn, levels);
  }
}

TEST_F(Wins, SingleRewardsShowShortMessages) {
  i->rewards->claimReward({RewardKind::money, 30});
  i->rewards->claimReward({RewardKind::policyItem, 5, "wood", "Green"});
  ASSERT_EQ(u->toasts->list().size(), 2u);
  EXPECT_NE(u->toasts->list()[0].text.find("Money +30"), std::string::npos);
  EXPECT_NE(u->toasts->list()[1].text.find("Good - Wood +5"), std::string::npos);
}

TEST_F(Wins, TheKingsGoodsShrinkWithWhatWasWonToday) {
  limit("policyConfig", "dailyLootControl", 100);
  limit("equipmentConfig", "dailyLootControl", 100);
  auto level = db()["gameSettings"]["kingLootConfig"]["star1"];
  for (const auto& quality : qualities) level.SetField(quality, quality == "White" ? 1 : 0);
  for (const char* found : {"minPearl", "maxPearl", "minObsidian", "maxObsidian", "minSceptre", "maxSceptre"})
    level.SetField(found, 0);
  level.SetField("minValue", 1000);
  level.SetField("maxValue", 1000);
  const struct { int64_t won, each; } cases[] = {{0, 200}, {100, 200}, {150, 100}, {195, 20}, {500, 20}};
  for (const auto& [won, each] : cases) {
    for (const char* family : {"policy", "equipment"}) {
      king()[family].SetField("dailyLoot", won);
      king()[family].SetField("nextLootReset", now + 1);
    }
    const auto prizes = i->rewards->getKingAdvantageItem("star1");
    ASSERT_EQ(prizes.size(), 10u);
    for (const auto& prize : prizes) EXPECT_EQ(prize.count, each) << won;
  }
  king()["policy"].SetField("nextLootReset", now);  // a new day
  EXPECT_EQ(i->rewards->getKingAdvantageItem("star1")[0].count, 200);
  EXPECT_EQ(king()["policy"]["nextLootReset"].n(), now + 23 * 3600 * 1000);
}

TEST_F(Wins, HoldStonesAndSceptresWithinTheirLimits) {
  auto level = db()["gameSettings"]["kingLootConfig"]["star1"];
  for (const char* found : {"Pearl", "Obsidian", "Sceptre"})
    for (const char* end : {"min", "max"}) level.SetField(std::string(end) + found, 10);
  const auto kinds = [&] {
    std::string found;
    for (int k = 0; k < 40; ++k)
      for (const auto& prize : i->rewards->getKingAdvantageItem("star1")) {
        if (prize.kind == RewardKind::sceptre) found += 's';
        if (prize.kind == RewardKind::pearl || prize.kind == RewardKind::obsidian) found += 'p';
      }
    return found;
  };
  EXPECT_GE(std::ranges::count(kinds(), 's'), 40);
  king().SetField("totalSceptreWhiteLoot", 5000);
  EXPECT_EQ(kinds().find('s'), std::string::npos);
  king()["policy"].SetField("dailyPearlLoot", 1000);
  king()["equipment"].SetField("dailyObsidianLoot", 1000);
  king()["policy"].SetField("nextPearlLootReset", now + 1);
  king()["equipment"].SetField("nextObsidianLootReset", now + 1);
  EXPECT_EQ(kinds(), "");
}

TEST_F(Wins, BringWhatThePlayerCanUse) {
  for (const auto& prize : i->rewards->getScrollItems())
    EXPECT_TRUE(prize.kind == RewardKind::item || prize.id == "scroll18" || prize.id == "scroll19");
  db()["buildings"].SetField("barrackLv", 0);
  for (int k = 0; k < 30; ++k) EXPECT_EQ(i->rewards->getRewardItem().kind, RewardKind::scroll);
  for (int k = 0; k < 30; ++k) {
    const auto [kind, count, id, quality] = i->rewards->getRewardResource(100);
    EXPECT_EQ(count, kind == RewardKind::civilizationRes ? 10 : kind == RewardKind::timeSand ? 30 : 100);
    EXPECT_EQ(i->rewards->getRewardGem(100).count, 1);
    EXPECT_LE(i->rewards->getRewardGem(10'000).count, 18);
  }
}

}  // namespace
}  // namespace game
