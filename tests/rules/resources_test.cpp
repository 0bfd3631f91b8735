#include "rules/inventory.h"
#include "rules/rewards.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Balances : public Ruled {};

TEST_F(Balances, StayWithinTheirStores) {
  const struct {
    int64_t have, inc, now;
  } cases[] = {{900, 500, 1000}, {1500, 0, 1500}, {1500, -50, 1450}, {30, -50, -20}, {10, 5, 15}};
  info()["money"].SetField("maxPoints", 1000);
  auto money = info()["money"]["curPoints"];
  for (const auto& [have, inc, now] : cases) {
    money.SetNumber(have);
    i->resources->incMoney(inc);
    EXPECT_EQ(money.n(), now) << have << ' ' << inc;
  }
  info()["gem"].SetNumber(30);
  EXPECT_FALSE(i->resources->decGem(31));
  EXPECT_EQ(info()["gem"].n(), 30);
  EXPECT_TRUE(i->resources->decGem(30));
  i->resources->incGem(-5);
  EXPECT_EQ(info()["gem"].n(), 0);
  money.SetNumber(1200);
  EXPECT_EQ(i->resources->resourceVacancy("money"), -200);
  i->resources->incChest(9'000'000'000'000);  // boxes are drawn one by one
  EXPECT_EQ(info()["items"]["box1"].n() + info()["items"]["box2"].n(), 10'000);
}

// The message comes after the one about the prize, and only for amounts that are announced at all.
TEST_F(Balances, ThePlayerIsToldWhenAPrizeDoesNotFit) {
  auto sand = info()["timeSand"];
  const auto toastsOf = [&](const std::function<void()>& claim) {
    i->resources->frame();
    u->toasts.make<Toasts>();
    claim();
    i->resources->frame();
    std::vector<std::string> all;
    for (int k = 0; k < 50; ++k) {
      u->toasts->advance(0.2);
      if (const auto* line = u->toasts->shown(); line && (all.empty() || all.back() != line->text))
        all.push_back(line->text);
    }
    return all;
  };
  const auto claimQuest = [&] {
    db()["tasks"]["task14"].Merge(XSONObject::obj({{"assigned", 1}, {"done", 1}, {"rewarded", 0}}));
    EXPECT_TRUE(i->tasks->claim("task14"));
  };
  const std::string full = "Your store is full";
  sand.SetField("curPoints", 0);
  EXPECT_EQ(toastsOf(claimQuest).size(), 1u);
  sand.SetField("curPoints", sand["maxPoints"].n() - 1);
  const auto lines = toastsOf(claimQuest);
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_EQ(lines[1], full);
  EXPECT_TRUE(toastsOf([&] { i->resources->incTimeSand(5); }).empty());
  i->messages->write(
      XSONObject::Parse(R"({"umid":"m1","rewards":{"timeSand":5,"gem":5},"rewardClaimed":false})"));
  EXPECT_EQ(toastsOf([&] { i->messages->claimRewards("m1"); }).back(), full);
  EXPECT_EQ(toastsOf([&] { i->rewards->claimRewards({{RewardKind::timeSand, 5}}); }).back(), full);
  const auto raid = [&](int64_t sand) {
    i->reports->addAttackReport(XSONObject::obj({{"urid", std::to_string(sand)},
                                                 {"mode", "target"},
                                                 {"handled", false},
                                                 {"validTimestamp", 0},
                                                 {"oppLootTimeSand", sand}}));
    return toastsOf([&] { i->reports->checkAttackReports(); });
  };
  EXPECT_EQ(raid(5), std::vector<std::string>{full});
  EXPECT_TRUE(raid(0).empty());

  auto money = info()["money"];
  i->inventory->incCount(itemKind, "item1", 2);
  const auto sell = [&] { EXPECT_TRUE(i->inventory->sellInventoryItem(itemKind, "item1", 1, 1)); };
  money.SetField("curPoints", 0);
  EXPECT_TRUE(toastsOf(sell).empty());
  money.SetField("curPoints", money["maxPoints"].n() - 1);
  EXPECT_EQ(toastsOf(sell), std::vector<std::string>{full});
}

TEST_F(Balances, ExperienceCountsMoreAtLowLevels) {
  db()["gameSettings"]["constControl"].SetField("EXP_BOOST_1_20", 10);
  const struct { int64_t have, gained; } cases[] = {{0, 100}, {5000, 110}, {51 * 51 * 200, 100}};
  auto prestige = info()["prestige"];
  for (const auto& [have, gained] : cases) {
    prestige.SetNumber(have);
    i->resources->incExp(100);
    EXPECT_EQ(prestige.n(), have + gained) << have;
  }
  for (const auto& [points, level] : {std::pair{0, 0}, {199, 0}, {200, 1}, {799, 1}, {800, 2}, {1800, 3}}) {
    prestige.SetNumber(points);
    EXPECT_EQ(i->resources->getCurrentLvNumber(), level) << points;
  }
}

}  // namespace
}  // namespace game
