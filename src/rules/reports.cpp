#include "rules/reports.h"

#include "data/database.h"
#include "data/unit_types.h"
#include "engine/log.h"
#include "rules/sync.h"
#include "rules/units.h"
#include "ui/badges.h"

namespace game {
namespace {

struct Loot {
  std::string_view member, resource;
};
constexpr Loot loots[] = {
    {"oppLootMoney", "money"}, {"oppLootMaterial", "material"}, {"oppLootCivRes", "civilizationRes"}};

void lower(XSONObject count, int64_t by) { count.SetNumber(std::max<int64_t>(0, count.n() - by)); }

}  // namespace

void Reports::takeDefenseReports(const BSONObject& reports) {
  auto stored = i->d->db["battles"]["defenseReports"];
  for (const auto& [unused, received] : reports) {
    auto report = received;
    engine::guarded("defence report", [&] {
      if (report["handled"].b()) return;
      const auto urid = report["urid"].str();
      for (const auto& [key, old] : stored)
        if (old["urid"].str("") == urid) return;  // settled before; the server had not heard of it yet
      u->badges->newDefenseReport = true;
      report.SetField("handled", true);
      stored.Add(report);  // first, so that a fault below cannot settle it again
      settle(report);
    });
  }
}

void Reports::settle(BSONObject& report) {
  const auto mode = report["mode"].str();
  const bool looted = mode == "normal" || mode == "target";
  if (!looted && mode != "broWar") return;

  auto db = i->d->db;
  for (const auto& [member, resource] : loots) {
    if (!looted) {
      report.SetField(member, 0);
      continue;
    }
    auto account = db["playerInfo"][resource]["curPoints"];
    const auto taken = std::min(report[member].n(0), std::max<int64_t>(0, account.n()));
    account.IncNumber(-taken);
    report.SetField(member, taken);
  }

  const auto lost = report["defenderUnitsLost"];
  if (!lost.exists()) return;
  auto units = db["units"];
  for (UnitType type : unitTypes) lower(units[nameOf(type)]["own"], lost[nameOf(type)].n(0));
  i->units->updateCurrentPopulation();
  if (const auto lent = report["defenderBroUnitsLost"]; looted && lent.exists() && lent.Count() > 0) {
    auto army = units["broArmy"];
    if (army.exists() && army.HasField("own")) {
      lower(army["own"], lent[0].n(0));
      if (army["own"].n() == 0) units.SetField("broArmy", XSONObject::obj());
    }
  }
  i->sync->setUnits();
}

}  // namespace game
