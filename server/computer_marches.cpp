#include "server/computer_marches.h"

#include <algorithm>

#include "data/durations.h"
#include "server/battlefields.h"
#include "server/field_army.h"
#include "server/marches.h"
#include "server/world.h"
#include "server/world/tables.h"

namespace game::server {
namespace {

constexpr int64_t fewest = 20;  // men who set out

struct Army {
  std::string uuid, city;
  int64_t men;
};

// A client tells every half minute that it is there.
bool isPlaying(World& world, const std::string& uuid) {
  const auto lately = int64_t(5 * minuteMs * std::max(1.0, world.options.clockRate));
  const auto* account = world.accounts.byId(uuid);
  return account && account->lastHeartbeat != 0 &&
         account->info()["lastServerTime"].n() > world.now() - lately;
}

int64_t menIn(const XSONObject& army) {
  int64_t men = 0;
  if (army.exists())
    for (const auto& [name, unit] : army) men += unit["own"].n();
  return men;
}

// The armies of a computer player that could set out. Who has lost all gathers new men at the rally point.
std::vector<Army> readyArmies(World& world, const std::string& uaid, const std::string& uuid) {
  std::vector<Army> ready;
  bool hasAny = false;
  for (const auto& [city, record] : world.battlefields->member(uaid, uuid)["cities"]) {
    const auto men = menIn(record["deployData"]["units"]);
    hasAny = hasAny || men > 0 || record["marchData"].Count() > 0;
    if (men >= fewest) ready.push_back({uuid, city, men});
  }
  if (!hasAny) world.battlefields->retreat(uaid, uuid, "", spearmen(3 * fewest));
  return ready;
}

// Half of the army goes to another of its places or to the rally point, or as many as it takes to somebody
// else's. Nobody is attacked while he is away, and free places are left to people.
void setOut(World& world, const std::string& uaid, const Army& army, engine::Random& chance) {
  auto& battlefields = *world.battlefields;
  const bool attacks = chance.whole(0, 6) == 0;
  Names targets;
  for (const auto& [city, place] : battlefields.of(uaid)["cities"]) {
    const auto owner = place["ownerID"].str();
    const bool isSafe = owner == army.uuid || place["cityType"].str() == "rally";
    const bool isPrey = !owner.empty() && !battlefields.areAllies(owner, army.uuid) &&
                        (world.opponents.isComputer(owner) || isPlaying(world, owner));
    if (city != army.city && (attacks ? isPrey : isSafe)) targets.push_back(city);
  }
  if (targets.empty()) return;
  const auto& to = targets[size_t(chance.whole(0, int64_t(targets.size())))];
  auto men = army.men / 2;
  if (attacks) {
    const auto met =
        menIn(battlefields.armyIn(uaid, battlefields.of(uaid)["cities"][to]["ownerID"].str(), to));
    const auto camp = campPopulation(int(world.opponents.info(army.uuid)["palaceLv"].n()));
    men = std::clamp(met * chance.whole(50, 120) / 100, fewest, std::max(camp, fewest));
    if (men > army.men) battlefields.enter(uaid, army.uuid, army.city, spearmen(men - army.men));
  }
  world.marches->send({.uaid = uaid, .uuid = army.uuid, .from = army.city, .to = to, .army = spearmen(men)});
}

}  // namespace

void marchComputers(World& world) {
  for (const auto& [uaid, battlefield] : world.battlefields->all()) {
    const auto people = battlefield["players"].keys();
    if (std::ranges::none_of(people, [&](const auto& uuid) { return isPlaying(world, uuid); })) continue;
    engine::Random chance(world.options.seed ^ uint64_t(world.now()) ^ std::hash<std::string>()(uaid));
    int64_t underWay = 0;
    std::vector<Army> armies;
    for (const auto& uuid : people) {
      if (!world.opponents.isComputer(uuid)) continue;
      for (const auto& [city, record] : battlefield["players"][uuid]["cities"])
        underWay += record["marchData"].Count();
      std::ranges::move(readyArmies(world, uaid, uuid), std::back_inserter(armies));
    }
    for (const auto wanted = chance.whole(2, 4); underWay < wanted && !armies.empty(); ++underWay) {
      const auto next = armies.begin() + chance.whole(0, int64_t(armies.size()));
      setOut(world, uaid, *next, chance);
      armies.erase(next);
    }
  }
}

}  // namespace game::server
