#include "server/map/computer_marches.h"

#include <algorithm>

#include "server/map/battlefields.h"
#include "server/map/field_army.h"
#include "server/map/marches.h"
#include "server/sample/tables.h"
#include "server/world.h"

namespace game::server {
namespace {

constexpr int64_t fewest = 20;  // soldiers in a march

struct Army {
  std::string uuid, city;
  int64_t men;
};

// An army's strength: the attack and health of all its soldiers.
int64_t strengthOf(World& world, const std::string& uuid, const XSONObject& army) {
  const auto units = fighterWith(world, uuid, army)["units"];
  int64_t strength = 0;
  for (const auto& type : unitTypes)
    strength += units[type]["own"].n() * (units[type]["atk"].n() + units[type]["health"].n());
  return strength;
}

// The armies that a computer player could send: half of the soldiers in each place, so that none is left
// empty, and all of those at the rally point. A player with too few soldiers gets new ones there.
std::vector<Army> readyArmies(World& world, const std::string& uaid, const std::string& uuid) {
  std::vector<Army> ready;
  const auto cities = world.battlefields->of(uaid)["cities"];
  bool isMarching = false;
  for (const auto& [city, record] : world.battlefields->member(uaid, uuid)["cities"]) {
    const auto there = menIn(record["deployData"]["units"]);
    const auto men = cities[city]["cityType"].str() == "rally" ? there : there / 2;
    if (men >= fewest) ready.push_back({uuid, city, men});
    isMarching = isMarching || record["marchData"].Count() > 0;
  }
  if (ready.empty() && !isMarching) world.battlefields->retreat(uaid, uuid, "", spearmen(3 * fewest));
  return ready;
}

// Sends the army to another place of its owner, or to the rally point. Now and then it attacks another
// player's place instead, until its owner has a few. Human players are attacked only while they play, and by
// an army sized to theirs; free places are left to them.
void setOut(World& world, const std::string& uaid, const Army& army, engine::Random& chance) {
  constexpr size_t places = 3;
  auto& battlefields = *world.battlefields;
  const auto cities = battlefields.of(uaid)["cities"];
  Names own, prey;
  for (const auto& [city, place] : cities) {
    const auto owner = place["ownerID"].str();
    if (city == army.city) continue;
    if (owner == army.uuid || place["cityType"].str() == "rally") {
      own.push_back(city);
    } else if (!owner.empty() && !battlefields.areAllies(owner, army.uuid) &&
               (world.opponents.isComputer(owner) || world.isPlaying(owner))) {
      prey.push_back(city);
    }
  }
  const bool attacks = own.empty() || (own.size() <= places && chance.whole(0, 8) == 0);
  const auto& targets = attacks ? prey : own;
  if (targets.empty()) return;
  const auto& to = targets[size_t(chance.whole(0, int64_t(targets.size())))];
  auto men = army.men;
  if (attacks) {
    const auto owner = cities[to]["ownerID"].str();
    const auto met = strengthOf(world, owner, battlefields.armyIn(uaid, owner, to));
    const auto camp = campPopulation(int(world.opponents.info(army.uuid)["palaceLv"].n()));
    const auto enough = met * chance.whole(20, 80) / 100 / strengthOf(world, army.uuid, spearmen(1));
    men = std::clamp(enough, fewest, std::max(fewest, camp));
    if (men > army.men) battlefields.enter(uaid, army.uuid, army.city, spearmen(men - army.men));
  }
  world.marches->send({.uaid = uaid, .uuid = army.uuid, .from = army.city, .to = to, .army = spearmen(men)});
}

}  // namespace

void marchComputers(World& world) {
  for (const auto& [uaid, battlefield] : world.battlefields->all()) {
    const auto people = battlefield["players"].keys();
    if (std::ranges::none_of(people, [&](const auto& uuid) { return world.isPlaying(uuid); })) continue;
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
