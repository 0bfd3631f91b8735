#pragma once

#include <cstdint>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Reduces the player's loot after they have looted much in one day.
class LootControl : public GameModule {
 public:
  void startDay();  // each second
  // The part of a loot that the player still gets, 0 to 1.
  float getMoneyReduce() const { return getReduce("money"); }
  float getMaterialReduce() const { return getReduce("material"); }
  float getTimeSandReduce() const;  // for time sand won in bets
  void addLootTimeSandStat(int64_t inc) { add("timeSandLoot", inc); }
  void addLootMoneyStat(int64_t inc) { add("moneyLoot", inc); }
  void addLootMaterialStat(int64_t inc) { add("materialLoot", inc); }

 private:
  void add(std::string_view loot, int64_t inc);
  float getReduce(std::string_view resource) const;
};

}  // namespace game
