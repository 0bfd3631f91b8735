#pragma once

#include <span>

#include "server/sample/make.h"

namespace game::server {

// A unit of the barrack: the one at place L of the list is unlocked by its level L.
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

// All eight, under their names.
XSONObject staticTables(Pace pace);

// What a player's `units` section holds when the barrack has this level; 0 is no barrack yet.
XSONObject unitsOfBarrack(int level);
// Those of older worlds have less of what battles count.
void mendUnits(const XSONObject& unitsSection);

// As many people as the camps of a palace of this level hold.
int64_t campPopulation(int palaceLevel);
// Shares a camp among the unlocked types.
void fillCamp(const XSONObject& unitsSection, int64_t population);

}  // namespace game::server
