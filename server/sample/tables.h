#pragma once

#include <span>

#include "server/sample/make.h"

namespace game::server {

// A kind of soldier. The one at place L of `units()` is unlocked by level L of the barrack.
struct Unit {
  std::string name, type;
  int phase;
  int64_t population, atk, health, marchSpeed;
};
std::span<const Unit> units();

XSONObject unitsTable();
XSONObject buildingsTable(Pace pace);
XSONObject civilizationsTable(Pace pace);
XSONObject strategiesTable(Pace pace);
XSONObject scrollsTable(Pace pace);
XSONObject compoundScrollsTable(Pace pace);
XSONObject campaignsTable();
XSONObject tasksTable();

// The names of item1, item2, ...: what scrolls are made of.
extern const Names materialNames;

// All eight static tables, by name.
XSONObject staticTables(Pace pace);

// What a player's `units` section holds when the barrack has this level; 0 is no barrack yet.
XSONObject unitsOfBarrack(int level);
// Adds the initial values of attributes that the units of older worlds began without.
void updateOldUnits(const XSONObject& unitsSection);

// How many people fit into the camps that a palace of this level allows.
int64_t campPopulation(int palaceLevel);
// Fills a camp of this size with soldiers, with equal room for each unlocked type.
void fillCamp(const XSONObject& unitsSection, int64_t population);

}  // namespace game::server
