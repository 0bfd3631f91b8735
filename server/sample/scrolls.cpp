#include "server/sample/tables.h"

namespace game::server {

const Names materialNames = {"Parchment", "Ink",   "Feather", "Wax",     "Silk",   "Amber",   "Ivory",
                             "Incense",   "Honey", "Salt",    "Saffron", "Jade",   "Coral",   "Crystal",
                             "Mercury",   "Resin", "Marble",  "Velvet",  "Indigo", "Gunstone"};

namespace {

// `name` is also that of the picture. Clients show both texts where they have no translation.
struct Magic {
  std::string_view name, effect;
};
constexpr Magic magic[] = {
    {"Dark Power", "Time sand runs three times as fast for four hours. Only at night."},
    {"Power of Apollo", "Time sand runs three times as fast for four hours. Only by day."},
    {"Golden Era", "Four golden hours for your citizens."},
    {"Earth Shake", "All units have 30% more splash attack for four hours."},
    {"Intrepid Assault", "All units have 30% more critical strikes for four hours."},
    {"Agile Rage", "All units attack 30% faster for four hours."},
    {"Battle Trance", "All units hit 30% more often for four hours."},
    {"War of God", "All units have 30% more attack for four hours."},
    {"Fanatics' Armor", "All units have 30% more armor for four hours."},
    {"Winter's Coming", "All enemies attack 30% slower for four hours."},
    {"Fog of War", "All enemies hit 30% less often for four hours."},
    {"Primal Roar", "All enemies have 30% less attack for four hours."},
    {"Shadow of Fear", "All enemies have 30% less armor for four hours."},
    {"Luna's Blessing", "30% more attack while your enemy is in the dark, for four hours."},
    {"Son of Sun", "30% more attack while your enemy is in the sun, for four hours."},
    {"Vengeful Spirit", "All units may throw damage back at the enemy for four hours."},
    {"Requiem of Souls", "Your dead may take enemies with them for four hours."}};

// The scrolls of one unit: two that are found, and the one made of both.
const Names kinds = {"Manual", "Secrets", "Legacy"};

// A scroll for the unit that this level of the barrack unlocks; `kind` is an index of `kinds`.
XSONObject unitScroll(int level, int kind, Pace pace) {
  const auto& unit = units()[size_t(level - 1)];
  const auto material = [&](int step) {
    return materialNames[size_t(level * 3 + kind + step) % materialNames.size()];
  };
  auto scroll = obj({{"scrollName", unit.name + kinds[size_t(kind)]},
                     {"scrollDes", unit.name + kinds[size_t(kind)]},
                     {"unlockUnit", unit.name},
                     {"part1", material(0)},
                     {"part2", material(7)},
                     {"money", 500 * level},
                     {"timeSand", pace(60 * level)}});
  if (kind == 2) add(scroll, {{"com1", unit.name + kinds[0]}, {"com2", unit.name + kinds[1]}});
  fill(scroll, attributes, 0);
  add(scroll,
      {{"health", std::max<int64_t>(1, unit.health / 50)}, {"atk", std::max<int64_t>(1, unit.atk / 50)}});
  // Each scroll also raises one of these attributes. The damage of critical strikes is not among them, as no
  // screen would show it.
  constexpr UnitAttribute gains[] = {
      UnitAttribute::atkSpeed,       UnitAttribute::atkAccuracy, UnitAttribute::atkSplash,
      UnitAttribute::atkCriticalOdd, UnitAttribute::miss,        UnitAttribute::armor,
      UnitAttribute::morale,         UnitAttribute::rage,        UnitAttribute::united};
  scroll.SetField(nameOf(gains[size_t(level + 4 * kind) % std::size(gains)]), 1);
  return scroll;
}

}  // namespace

XSONObject scrollsTable(Pace pace) {
  auto table = each(numbered("scroll", 1, std::size(magic)), [&](int n) {
    auto scroll = obj({{"scrollName", magic[n - 1].name},
                       {"scrollDes", magic[n - 1].effect},
                       {"unlockUnit", "null"},
                       {"part1", materialNames[0]},
                       {"part2", materialNames[1]},
                       {"money", 0},
                       {"timeSand", 0}});
    fill(scroll, attributes, 0);
    return scroll;
  });
  int number = std::size(magic);
  for (int level = 1; level <= barrackLevels; ++level)
    for (int kind = 0; kind < 2; ++kind)
      table.SetField("scroll" + std::to_string(++number), unitScroll(level, kind, pace));
  return table;
}

XSONObject compoundScrollsTable(Pace pace) {
  return each(numbered("compoundScroll", 1, barrackLevels),
              [&](int level) { return unitScroll(level, 2, pace); });
}

}  // namespace game::server
