#pragma once

#include <string_view>

// The daily tasks by their ids in playerInfo.dailyTask: what each of them counts.
namespace game::daily {

inline constexpr std::string_view train = "task1", activateScroll = "task2", raid = "task3",
                                  campaign = "task4", arena = "task5", cityWar = "task6",
                                  expedition = "task7", joinBrotherhood = "task8", earnBroCoins = "task9",
                                  borrow = "task10", brotherhoodChat = "task11", worldChat = "task12",
                                  payRespect = "task13", trainSpies = "task14", shield = "task15",
                                  betMoney = "task16", betGems = "task17", printMoney = "task18",
                                  revenge = "task19";

}  // namespace game::daily
