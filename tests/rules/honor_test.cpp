#include "rules/honor.h"

#include "tests/rules/ruled.h"

namespace game {
namespace {

class Honour : public Ruled {};

TEST_F(Honour, HasStagesAndGroupsThatBeginAndEndExactly) {
  const struct {
    int64_t honour;
    int stage, group;
  } cases[] = {{0, 1, 1}, {199, 1, 1}, {200, 2, 1}, {600, 4, 2}, {5999, 30, 10}, {90'000, 30, 10}};
  for (const auto& [honour, stage, group] : cases) {
    db()["battles"].SetField("gloryMedals", honour);
    EXPECT_EQ(i->honor->getCurrentHonorStageNr(), stage) << honour;
    EXPECT_EQ(i->honor->getHonorStageNr(), std::to_string(stage)) << honour;
    EXPECT_EQ(i->honor->getCurrentHonorGroupNr(), group) << honour;
  }
}

TEST_F(Honour, APlayerWithoutAPlaceKnowsThoseOfOthersAndGetsTheLastPrize) {
  i->r->answers.add("getRankCallback",
                    XSONObject::Parse(R"({"request":"success","playerRank":[{"username":"Ann"}]})"));
  i->r->answers.update();
  ASSERT_TRUE(i->honor->rankData().exists());
  EXPECT_EQ(i->honor->rankData()["playerRank"].Count(), 1);

  const auto before = info()["gem"].n(), prize = i->honor->getHonorRankGemNumber(100'000);
  info().SetField("honorNextReward", 0);
  i->honor->getHonorRewards();
  EXPECT_EQ(info()["gem"].n(), before + prize);
}

}  // namespace
}  // namespace game
