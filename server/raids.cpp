#include "server/raids.h"

#include <limits>

#include "data/durations.h"
#include "server/battles.h"
#include "server/world.h"

namespace game::server {

Raids::Raids(World& world) : world_(world) {
  world.schedule.every("raids", hourMs / 6, [this] { round(); });
}

void Raids::round() {
  constexpr int64_t leftAloneAfter = 10 * dayMs;  // players who have been away for longer are not raided
  for (const auto& [id, account] : world_.accounts.all()) {
    auto record = account->record;
    const auto next = record["nextRaid"].n(0);
    if (next > world_.now()) continue;
    record.SetField("nextRaid", world_.now() + 5 * hourMs + world_.chance(*account).whole(0, 2 * hourMs));
    const bool isAway =  // or the account has never been played
        account->run().empty() || account->info()["lastServerTime"].n() < world_.now() - leftAloneAfter;
    if (next > 0 && !isAway && !world_.opponents.isShielded(id)) raid(*account);
  }
  duel();
}

XSONObject Raids::attack(const std::string& raider, const std::string& victim, engine::Random& chance) {
  const auto attacker = world_.opponents.computer(raider);
  return fight(world_,
               {.mode = "normal",
                .attacker = attacker,
                .defender = world_.opponents.record(victim),
                .stakes = {.oppID = victim, .barrackLv = barrackOf(attacker["playerInfo"]["palaceLv"].n())}},
               chance);
}

void Raids::raid(const Account& victim) {
  const auto honour = victim.battles()["gloryMedals"].n();
  std::string raider;
  int64_t nearest = std::numeric_limits<int64_t>::max();
  for (const auto& id : world_.opponents.computers())
    if (const auto gap = std::abs(world_.opponents.gloryMedals(id) - honour); gap < nearest) {
      nearest = gap;
      raider = id;
    }
  auto chance = world_.chance(victim);
  const auto report = attack(raider, victim.uuid(), chance);
  world_.opponents.settleRaid(raider, report);
  world_.opponents.settle(victim.uuid(), report);
  // A beaten player has a day to raise another army.
  if (auto record = victim.record; report["stars"].n() > 0) record.SetField("nextRaid", world_.now() + dayMs);
}

// A computer player attacks another one ranked a little higher. The winner gets the better honour and arena
// place, the loser the other, so there are always players of every honour.
void Raids::duel() {
  constexpr int64_t reach = 10;
  Points ranked;
  for (const auto& id : world_.opponents.computers())
    ranked.emplace_back(id, world_.opponents.gloryMedals(id));
  ranked = bestFirst(std::move(ranked));
  engine::Random chance(world_.options.seed ^ uint64_t(world_.now()));
  const auto place = chance.whole(1, int64_t(ranked.size()));
  const auto& [lower, less] = ranked[size_t(place)];
  const auto& [upper, more] = ranked[size_t(std::max<int64_t>(0, place - chance.whole(1, reach)))];
  if (attack(lower, upper, chance)["stars"].n() < 1) return;
  world_.opponents.swapHonour(lower, upper);
  world_.arena.swap(lower, upper);
}

}  // namespace game::server
