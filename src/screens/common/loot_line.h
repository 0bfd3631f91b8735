#pragma once

#include <cstdint>
#include <optional>

#include "game/hubs.h"

namespace game {

// What a battle brings or has brought of one resource, and what the player's honour adds to it. On paper.
//
//   <use template="Prize" name="money" picture="money"/>
//   money->set(report["oppLootMoney"].n(), reward);
class LootLine : public GameComponent {
 public:
  SCENE(Text, number);

  void set(int64_t taken, std::optional<int64_t> reward = {}, bool isAtWar = false);
  void lose(int64_t taken);  // by the player; gone while it is 0
};

}  // namespace game
