#include "texts/brotherhood_texts.h"

#include "data/database.h"

namespace game {

std::string BrotherhoodTexts::getBroMemberTitle(std::string_view uuid) const {
  const auto members = i->d->db["brotherhood"]["members"];
  const auto member = members.exists() ? members[uuid] : XSONObject();
  const auto is = [&](const char* role) { return member.exists() && member[role].n(0) == 1; };
  return text(is("president") ? "BroLeader" : is("officer") ? "BroOfficer" : "BroMember");
}

}  // namespace game
