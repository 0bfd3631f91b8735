#include "data/durations.h"
#include "server/brotherhoods/brotherhood_wars.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/ready/ready_accounts.h"
#include "server/sample/tables.h"
#include "server/world.h"

namespace game::server {

void fillBrotherhood(World& world, XSONObject brotherhood) {
  constexpr int barrack = 10;
  auto& all = *world.brotherhoods;
  const auto president = Brotherhoods::presidentOf(brotherhood);
  const auto members = brotherhood["members"].keys();
  all.contribute(brotherhood, president, 800'000);  // so that its level allows the barrack
  for (const char* stock : {"money", "material", "timeSand", "civilizationRes"})
    brotherhood[stock].IncNumber(1'000'000);
  auto units = unitsOfBarrack(barrack);
  fillCamp(units, 2000);
  brotherhood.SetField("units", units);
  brotherhood["barrackLv"].SetNumber(barrack);
  add(brotherhood["barrack"], {{"currentLv", barrack}, {"maxPopulation", 500 * barrack}});
  Brotherhoods::countPopulation(brotherhood);
  for (int n = 1; n <= 5; ++n) brotherhood["memberBuff"][std::to_string(n)]["curLv"].SetNumber(n);

  // Three other members have borrowed units before, and the president has some now.
  for (size_t k = 0; k < 3; ++k)
    all.noteLoan(brotherhood, brotherhood["members"][members[k]]["memberName"].str(), unitTypes[k],
                 int64_t(50 * (k + 1)));
  auto lent = units["heavyInfantry"].clone();
  add(lent, {{"unitType", "heavyInfantry"}, {"own", 200}});
  world.accounts.byId(president)->player()["units"].SetField("broArmy", lent);

  // Two computer players leave their own brotherhoods and apply to this one.
  const auto people = world.opponents.computers();
  for (const auto& uuid : {people[30], people[31]}) {
    all.leave(uuid);
    all.apply(brotherhood, uuid);
  }
  const auto ranked = all.byHonour();
  for (size_t k = 0; k < 3; ++k)  // won, lost, a tie
    brotherhood["warReports"].Add(BrotherhoodWars::report(all.of(ranked[k + 1].first), k == 1 ? 40 : 120,
                                                          k == 0 ? 60 : 120,
                                                          world.now() - int64_t(3 - k) * dayMs));
}

}  // namespace game::server
