#include "rules/brotherhood.h"

#include "data/database.h"

namespace game {

bool Brotherhood::isPlayerInBrotherhood() const { return !i->d->db["interact"]["ubid"].str("").empty(); }

bool Brotherhood::hasRole(std::string_view role) const {
  if (!isPlayerInBrotherhood()) return false;
  const auto member = i->d->db["brotherhood"]["members"][i->d->uuid];
  return member.exists() && member[role].n() == 1;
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

}  // namespace game
