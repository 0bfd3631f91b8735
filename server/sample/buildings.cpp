#include "data/building_kinds.h"
#include "server/sample/tables.h"

namespace game::server {
namespace {

XSONObject palaceRow(int n, Pace pace) {
  const auto upTo = [n](int most) { return std::min(most, 1 + n / 2); };
  return obj({{"buildMaterial", grown(500, 2.1, n)},
              {"buildTime", pace(n == 1 ? 5 : grown(10, 2.2, n))},
              {"expGained", 50 * n * n},
              {"unlockPres", std::max(0, 2 * n - 3)},
              {"auto", n},
              {"maxTimeSand", grown(20000, 1.5, n)},
              {"maxAtkTimes", 5 + n},
              {"maxBank", upTo(5)},
              {"maxTreasury", upTo(5)},
              {"maxFactory", upTo(5)},
              {"maxWarehouse", upTo(5)},
              {"maxCamp", std::min(6, n)},
              {"maxBarrack", 1},
              {"maxEvolutionLab", 1},
              {"maxBlackSuite", 1},
              // The game never allows more than one of these, even where the table does.
              {"maxCemetery", 1},
              {"maxForeignMinistry", 1},
              {"maxIntelligence", 1}});
}

XSONObject barrackRow(int n, Pace pace) {
  return obj({{"buildMaterial", grown(300, 1.35, n)},
              {"buildTime", pace(grown(10, 1.5, n))},
              {"expGained", 50 * n * n},
              {"unlockPalaceLv", std::clamp(n / 2, 1, palaceLevels)},
              {"unlockCiv", std::max(0, n - 5)},
              {"maxUnitQuene", 20 * n},
              {"unlockUnit", units()[size_t(n - 1)].name},
              {"starNeed", n < 7    ? 1
                           : n < 15 ? 2
                                    : 3}});
}

// The palace level from which a kind may be built.
int firstPalace(std::string_view kind) {
  if (kind == "ForeignMinistry" || kind == "BlackSuite") return 2;
  if (kind == "Intelligence" || kind == "Cemetery") return 3;
  return 1;
}

XSONObject otherRow(std::string_view kind, int n, Pace pace) {
  auto row = obj({{"buildMaterial", grown(200, 1.9, n)},
                  {"buildTime", pace(grown(10, 2.2, n))},
                  {"expGained", 50 * n * n},
                  {"unlockPalaceLv", std::max(firstPalace(kind), n)},
                  {"unlockCiv", 0}});
  const auto perMinute = 20 * grown(5, 1.5, n);
  if (kind == "Bank") add(row, {{"auto", perMinute}, {"print", 120 * perMinute}});
  if (kind == "Factory") add(row, {{"auto", perMinute}});
  if (kind == "Treasury") add(row, {{"maxMoney", grown(20000, 1.6, n)}});
  if (kind == "Warehouse") add(row, {{"maxMaterial", grown(20000, 1.6, n)}});
  if (kind == "Camp") add(row, {{"maxPopulation", grown(100, 1.5, n)}});
  if (kind == "EvolutionLab") add(row, {{"auto", grown(10, 1.4, n)}, {"maxCivRes", grown(12000, 1.46, n)}});
  if (kind == "BlackSuite")
    add(row, {{"maxSpies", 5 * n},
              {"trainMaterial", grown(500, 1.5, n)},
              {"trainTime", grown(60, 1.3, n)},
              {"name", n < 5   ? "MedievalSpy"
                       : n < 8 ? "Spy"
                               : "ModernSpy"}});
  return row;
}

}  // namespace

XSONObject buildingsTable(Pace pace) {
  auto table = obj();
  for (const auto& building : buildingKinds) {
    const auto kind = building.name;
    const int levels = kind == "Barrack" ? barrackLevels : 10;
    auto rows = obj();
    if (kind == "Palace") rows.SetField("lv0", filled(palaceRow(1, pace).keys(), 0));
    add(rows, each(numbered("lv", 1, levels), [&](int n) {
          return kind == "Palace"    ? palaceRow(n, pace)
                 : kind == "Barrack" ? barrackRow(n, pace)
                                     : otherRow(kind, n, pace);
        }));
    table.SetField(kind, rows);
  }
  return table;
}

}  // namespace game::server
