#include "data/entries.h"

#include <gtest/gtest.h>

namespace game {

TEST(Entries, ConvertToReduceDataAndBack) {
  const auto player = XSONObject::Parse(R"({"playerInfo":{"rts":{"items":{"bomb1":{"own":2,"cd":900}}}}})");
  const Entries entries = {{"playerInfo.gem", -5},
                           {"playerInfo.gem", -2},
                           {"playerInfo.money.curPoints", -10},
                           {"playerInfo.timeSand.curPoints", -3},
                           {"battles.gloryMedals", -4},
                           {"units.navy.own", -6},
                           {"scrolls.scroll20.lv1Count", -1},
                           {"playerInfo.rts.items.bomb1.own", -1},
                           {"playerInfo.rts.items.bomb1.cd", 600},
                           {"playerInfo.pvpData.currentStamina", -8},
                           {"playerInfo.pvpData.usedStamina", 8},
                           {"playerInfo.arena.attackTimes", 1}};  // sent by heartbeat only
  const auto reducedData = reduceDataOf(entries, player);
  EXPECT_EQ(reducedData.ToString(),
            R"({"usedGem":7,"resource":{"money":10},"tsCost":3,"honor":4,"units":{"navy":{"own":6}},)"
            R"("scroll":{"scroll20":1},"rtsItems":{"bomb1":1,"bomb1CD":900},"usedStamina":8})");

  // On another device, the item's cooldown has ended long ago.
  player["playerInfo"]["rts"]["items"]["bomb1"].SetField("cd", 100);
  Entries converted = entriesOf(reducedData, player);
  std::ranges::sort(converted);
  EXPECT_EQ(converted, (Entries{{"battles.gloryMedals", -4},
                                {"playerInfo.gem", -7},
                                {"playerInfo.money.curPoints", -10},
                                {"playerInfo.pvpData.currentStamina", -8},
                                {"playerInfo.pvpData.usedStamina", 8},
                                {"playerInfo.rts.items.bomb1.cd", 800},
                                {"playerInfo.rts.items.bomb1.own", -1},
                                {"playerInfo.timeSand.curPoints", -3},
                                {"scrolls.scroll20.lv1Count", -1},
                                {"units.navy.own", -6}}));
}

}  // namespace game
