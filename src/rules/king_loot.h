#pragma once

#include <cstdint>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"
#include "rules/reward.h"

namespace game {

// The king's goods in chests and loot. When the player has won much of one kind in a day, further prizes of
// it are smaller until the next day.
class KingLoot : public GameModule {
 public:
  // Draws ten prizes; `level`, "star1" to "star5", says how rich they are. Pearls or obsidian, and sceptres,
  // may be among them.
  Prizes draw(std::string_view level);

  // Adds what was won to the king's stock, and to what the player has won today.
  void book(const Reward& reward);

 private:
  struct Family;
  static const Family families[2];

  Prizes drawGoods(const Family& family, const XSONObject& level);
  void addStones(Prizes& prizes, const XSONObject& level);
  void addSceptres(Prizes& prizes, const XSONObject& level);

  // The part of a prize that the player still gets, after what they have won today.
  float getGoodsRatio(const Family& family);
  float getStoneRatio(const Family& family);
  float getSceptreRatio(std::string_view quality);
  void startDay(XSONObject counters, std::string_view won, std::string_view next);
  int64_t palaceLv() const;
};

}  // namespace game
