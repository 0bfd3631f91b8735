#pragma once

#include <cstdint>
#include <optional>

#include "game/hubs.h"

namespace game {

// The loot of one resource, expected or won, and the bonus that the player's honour adds. Made for paper
// backgrounds.
//
//   <use template="Prize" name="money" picture="money"/>
//   money->set(report["oppLootMoney"].n(), reward);
class LootLine : public GameComponent {
 public:
  SCENE(Text, number);

  void set(int64_t taken, std::optional<int64_t> reward = {}, bool isAtWar = false);
  void lose(int64_t taken);  // a loss of the player's; hidden when 0
};

}  // namespace game
