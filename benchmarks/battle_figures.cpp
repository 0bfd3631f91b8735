#include "benchmarks/figure.h"
#include "tests/battle/armies.h"

using namespace game;

// Twenty rounds between armies of all six kinds, from the players' records to the stars.
FIGURE("battle/of 20 rounds", "a second", bench::AtLeast{40000}) {
  auto settings = plainSettings();
  settings["pvpControl"].SetField("battleRounds", 20);
  std::vector<Troop> troops;
  for (UnitType type : unitTypes) troops.push_back({type, 1000, 50, 150, 1, {{UnitAttribute::morale, 20}}});
  const BattleTerms terms{.attacker = record("one", troops),
                          .defender = record("other", troops),
                          .gameSettings = settings,
                          .mode = "normal"};
  engine::Random chance(1);
  return 1 / bench::secondsOf([&] {
           Battle battle(terms, chance);
           battle.runBattleRounds();
           if (battle.round() != 20) throw std::logic_error("the battle ended early");
           bench::DoNotOptimize(battle.stars());
         });
}
