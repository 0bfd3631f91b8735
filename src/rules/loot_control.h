#pragma once

#include <cstdint>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Who has looted much today gets less of it until tomorrow.
class LootControl : public GameModule {
 public:
  void startDay();  // each second
  // The part of a loot that he still gets.
  float getMoneyReduce() const { return getReduce("money"); }
  float getMaterialReduce() const { return getReduce("material"); }
  float getTimeSandReduce() const;  // of what bets bring
  void addLootTimeSandStat(int64_t inc) { add("timeSandLoot", inc); }
  void addLootMoneyStat(int64_t inc) { add("moneyLoot", inc); }
  void addLootMaterialStat(int64_t inc) { add("materialLoot", inc); }

 private:
  void add(std::string_view loot, int64_t inc);
  float getReduce(std::string_view resource) const;
};

}  // namespace game
