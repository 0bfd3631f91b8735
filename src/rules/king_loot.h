#pragma once

#include <cstdint>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"
#include "rules/reward.h"

namespace game {

// The king's goods: what chests and battles bring of them. Who has won much of one kind today gets less of it
// until tomorrow.
class KingLoot : public GameModule {
 public:
  // Ten prizes; `level` says how rich: "star1" to "star5". Perhaps pearls or obsidian and sceptres are among
  // them.
  Prizes draw(std::string_view level);

  // Adds what was won to the king's stock, and to what the player has won today.
  void book(const Reward& reward);

 private:
  struct Family;
  static const Family families[2];

  Prizes drawGoods(const Family& family, const XSONObject& level);
  void addStones(Prizes& prizes, const XSONObject& level);
  void addSceptres(Prizes& prizes, const XSONObject& level);

  // What is left of a prize after all that was won before.
  float getGoodsRatio(const Family& family);
  float getStoneRatio(const Family& family);
  float getSceptreRatio(std::string_view quality);
  void startDay(XSONObject counters, std::string_view won, std::string_view next);
  int64_t palaceLv() const;
};

}  // namespace game
