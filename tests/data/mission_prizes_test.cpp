#include "data/mission_prizes.h"

#include <gtest/gtest.h>

using namespace game;

TEST(MissionPrizes, GrowUntilTheFifthRun) {
  const auto constants =
      XSONObject::Parse(R"({"MISSION_PLAYER_1ST": 5, "MISSION_PLAYER_4_10": 100, "MISSION_NATION_3RD": 20})");
  const struct {
    const char* mission;
    int place, run;
    int64_t prize;
  } cases[] = {{"PLAYER", 1, 0, 5},    {"PLAYER", 1, 2, 8},   {"PLAYER", 1, 4, 12}, {"PLAYER", 1, 9, 15},
               {"PLAYER", 10, 2, 150}, {"PLAYER", 101, 1, 0}, {"NATION", 3, 1, 20}, {"NATION", 4, 1, 0}};
  for (const auto& c : cases)
    EXPECT_EQ(getMissionPrize(constants, c.mission, c.place, c.run), c.prize)
        << c.mission << c.place << c.run;
}
