#include "rules/king.h"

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

class Honour : public Ruled {};

TEST_F(Honour, HasStagesAndGroupsThatBeginAndEndExactly) {
  const struct {
    int64_t honour;
    int stage, group;
  } cases[] = {{0, 1, 1}, {199, 1, 1}, {200, 2, 1}, {600, 4, 2}, {5999, 30, 10}, {90'000, 30, 10}};
  for (const auto& [honour, stage, group] : cases) {
    db()["battles"].SetField("gloryMedals", honour);
    EXPECT_EQ(i->arena->getCurrentHonorStageNr(), stage) << honour;
    EXPECT_EQ(i->arena->getHonorStageNr(), std::to_string(stage)) << honour;
    EXPECT_EQ(i->arena->getCurrentHonorGroupNr(), group) << honour;
  }
}

}  // namespace
}  // namespace game
