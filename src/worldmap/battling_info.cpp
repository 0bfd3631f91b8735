#include "worldmap/battling_info.h"

#include "data/unit_types.h"
#include "rules/vip.h"
#include "screens/common/housing.h"
#include "texts/unit_texts.h"
#include "ui/player_line.h"
#include "ui/rows.h"

namespace game {

COMPONENT(RTSBattlingInfo);

// `p1` is shown at the left, also as the defender. The armies are unknown until the battle has begun.
void RTSBattlingInfo::fill(const XSONObject& battle) {
  const auto first = battle["p1"], second = battle["p2"], armies = battle["battlingData"];
  for (const auto& [line, player] : {std::pair(p1, first), {p2, second}})
    line->fill({.nation = player["nation"].str(""),
                .name = player["username"].str(),
                .vip = i->vip->getVIPLevelByPoints(player["vipPoints"].n(0))});
  const auto known = armies.exists() ? armies : XSONObject::obj();
  const bool attacks = known["attackerUUID"].str("") == first["uuid"].str();
  showArmy(p1Units, known[attacks ? "attackerUnitsSnapshot" : "defenderUnitsSnapshot"]);
  showArmy(p2Units, known[attacks ? "defenderUnitsSnapshot" : "attackerUnitsSnapshot"]);
}

void RTSBattlingInfo::showArmy(const Ref<Object>& list, const XSONObject& units) {
  const auto& texts = *u->unitTexts;
  std::vector<UnitLineShown> army;
  if (units.exists())
    for (const auto& [name, unit] : units)
      if (const auto type = unitTypeNamed(texts.getUnitTypeByUnitName(name))) {
        const auto phase = unit["unitPhase"].n();
        army.push_back({.picture = texts.getUnitImageByTypePhase(*type, phase),
                        .kind = texts.getUnitTypeShowName(*type),
                        .name = texts.getUnitShowNameByTypePhase(*type, phase),
                        .count = unit["own"].n(),
                        .stars = unit["star"].n(0)});
      }
  showRows<UnitLine>(list, "UnitLine", army);
}

}  // namespace game
