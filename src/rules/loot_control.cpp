#include "rules/loot_control.h"

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "data/tree_additions.h"

namespace game {
namespace {

// Position of a value between two bounds: 0 at the first, 1 at the second.
float way(int64_t value, int64_t from, int64_t to) { return float(value - from) / float(to - from); }

// The part of a loot that is paid: all of it up to `limit`, then falling to `half` at `middle`, and to
// `least` at `most`.
float partOf(int64_t loot, int64_t limit, int64_t middle, int64_t most, float half, float least) {
  return loot < limit    ? 1
         : loot < middle ? 1 - (1 - half) * way(loot, limit, middle)
         : loot < most   ? half - (half - least) * way(loot, middle, most)
                         : least;
}

}  // namespace

void LootControl::add(std::string_view loot, int64_t inc) {
  i->d->db["playerInfo"]["dailyResourceControl"][loot].IncNumber(inc);
}

void LootControl::startDay() {
  auto info = i->d->db["playerInfo"];
  const auto past = info["dailyResourceControl"];
  if (!i->d->isNewDay(past, "nextRefresh")) return;
  for (const char* what : {"Loot", "Max"})
    for (const auto& [event, resource] :
         {std::pair("dailyResourceControlMoney", "money"), {"dailyResourceControlMaterial", "material"}})
      i->analysis->analysisEvent(event, "", what, past[std::string(resource) + what].n());
  info.SetField("dailyResourceControl",
                dailyResourceControl(i->d->db["gameSettings"], i->d->db["buildings"]["palaceLv"].n(),
                                     i->d->serverTime + gameDayMs));
  i->d->syncLocalDB();
}

float LootControl::getTimeSandReduce() const {
  const auto rules = i->d->db["gameSettings"]["resControlv2"];
  return partOf(i->d->db["playerInfo"]["dailyResourceControl"]["timeSandLoot"].n(), rules["tsLimit"].n(),
                rules["tsSupress"].n(), rules["tsMax"].n(), float(rules["tsSupressRatio"].n()) / 100,
                float(rules["tsMaxRatio"].n()) / 100);
}

float LootControl::getReduce(std::string_view resource) const {
  const auto today = i->d->db["playerInfo"]["dailyResourceControl"];
  const auto value = [&](const char* what) { return today[std::string(resource) + what].n(); };
  const float part = partOf(value("Loot"), value("Limit"), value("Supress"), value("Max"),
                            float(value("SupressRatio")) / 100, float(value("MaxRatio")) / 100);
  constexpr int64_t worthNoting = 90;
  if (const auto percent = rounded(part * 100); percent <= worthNoting)
    i->analysis->analysisEvent(std::string(resource) + "Reduce", "", "", percent);
  return part;
}

}  // namespace game
