#include "data/building_kinds.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(BuildingLevels, GiveWhatTheirRowsSay) {
  const auto player = XSONObject::Parse(
      R"({"buildings":{"treasuryLv":0,"blackSuiteLv":5,"palaceLv":0},"battles":{"maxAtkTimes":5},
          "playerInfo":{"money":{"maxPoints":50000},"timeSand":{"maxPoints":9000}}})");
  const auto table = XSONObject::Parse(
      R"({"Treasury":{"lv1":{"maxMoney":100},"lv2":{"maxMoney":250}},"BlackSuite":{"lv1":{}},
          "Palace":{"lv1":{"maxTimeSand":700,"maxAtkTimes":6}}})");
  const auto reach = [&](std::string_view kind, int lv) {
    auto record = newBuilding(*buildingKind(kind), 0, 0, 0);
    record.SetField("lv", lv);
    applyLevel(player, table, record);
  };
  const auto section = player["buildings"], info = player["playerInfo"];

  reach("Treasury", 1);
  reach("Treasury", 2);
  EXPECT_EQ(info["money"]["maxPoints"].n(), 50'250);
  reach("Treasury", 1);  // a second treasury
  EXPECT_EQ(info["money"]["maxPoints"].n(), 50'350);
  EXPECT_EQ(section["treasuryLv"].n(), 2);
  reach("BlackSuite", 1);
  EXPECT_EQ(section["blackSuiteLv"].n(), 1);
  reach("Palace", 1);
  EXPECT_EQ(info["timeSand"]["maxPoints"].n(), 700);
  EXPECT_EQ(player["battles"]["maxAtkTimes"].n(), 6);
  EXPECT_EQ(info["palaceLv"].n(), 1);
  reach("Palace", 9);  // a level that the tables do not have
  EXPECT_EQ(info["timeSand"]["maxPoints"].n(), 700);
}

}  // namespace
}  // namespace game
