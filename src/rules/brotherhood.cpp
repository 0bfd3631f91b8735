#include "rules/brotherhood.h"

#include "data/database.h"
#include "rules/units.h"

namespace game {

bool Brotherhood::isPlayerInBrotherhood() const { return !i->d->db["interact"]["ubid"].str("").empty(); }

bool Brotherhood::hasRole(std::string_view role) const {
  if (!isPlayerInBrotherhood()) return false;
  const auto members = i->d->db["brotherhood"]["members"];
  return members.exists() && members[i->d->uuid].exists() && members[i->d->uuid][role].n() == 1;
}

void Brotherhood::renameMember(std::string_view name, std::string_view nation) {
  if (!isPlayerInBrotherhood()) return;
  auto brotherhood = i->d->db["brotherhood"];
  if (isPresident()) {
    brotherhood.SetField("president", name);
    brotherhood.SetField("brotherhoodNation", nation);
  }
  if (auto member = brotherhood["members"][i->d->uuid]; member.exists()) member.SetField("memberName", name);
}

void Brotherhood::checkBroArmy() {
  auto army = i->d->db["units"]["broArmy"];
  if (!army.exists() || !army.HasField("own")) return;
  const auto own = army["own"].n();
  const auto each = i->units->getUnitPopulationByTypePhase(army["unitType"].str(), army["unitPhase"].n());
  const auto room = i->units->getBroArmyRoom();
  if (own < 0)
    army.SetField("own", 0);
  else if (each > 0 && own > room / each)
    army.SetField("own", room / each);
}

}  // namespace game
