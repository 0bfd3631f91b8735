#include "worldmap/marches.h"

#include <map>
#include <set>

#include "data/database.h"
#include "rules/units.h"
#include "texts/unit_texts.h"
#include "worldmap/battlefields.h"

namespace game {

std::vector<Marches::March> Marches::underWay() const {
  constexpr int mostOnOneWay = 5;
  std::vector<March> all;
  std::set<std::string> known;
  std::map<std::pair<std::string, std::string>, int> ways;
  const auto add = [&](const std::string& to, const XSONObject& list, Whose whose) {
    if (!list.exists()) return;
    for (const auto& [umid, record] : list) {
      const auto end = record["channelMarchEnd"].n();
      const auto from = record["sourceCity"].str();
      if (end <= i->d->serverTime || known.contains(umid) || ++ways[{from, to}] > mostOnOneWay) continue;
      known.insert(umid);
      all.push_back({umid, from, to, record["startTime"].n(), end, whose, record});
    }
  };
  const auto places = i->battlefields->active()["cities"];
  for (const auto& key : places.keys()) {
    if (const auto own = i->battlefields->own(key); own.exists()) add(key, own["marchData"], Whose::player);
    if (const auto fellows = i->battlefields->fellows(key); fellows.exists())
      add(key, fellows["marchData"], Whose::fellow);
    add(key, places[key]["recentMarches"], Whose::other);
  }
  return all;
}

Marches::Leader Marches::leaderOf(const XSONObject& army) const {
  Leader leader;
  int64_t most = -1;
  if (!army["units"].exists()) return leader;
  for (const auto& [name, unit] : army["units"]) {
    const auto type = unitTypeNamed(name) ? name : u->unitTexts->getUnitTypeByUnitName(name);
    const auto phase = unit["unitPhase"].n(0);
    if (type.empty()) continue;
    if (const auto room = i->units->getUnitPopulationByTypePhase(type, phase); room > most) {
      most = room;
      leader = {type, phase};
    }
  }
  return leader;
}

}  // namespace game
