#include "worldmap/army_row.h"

#include "data/unit_types.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/vip.h"
#include "texts/unit_texts.h"
#include "ui/item_tile.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "worldmap/deployment.h"

namespace game {

COMPONENT(RTSArmyElement);

void RTSArmyElement::fill(const XSONObject& army) {
  if (playerName) playerName->setText(engine::literal(army["username"].str("")));
  if (playerNation) playerNation->setSprite(getSprite(army["nation"].str("")));
  const auto brotherhood = army["brotherhoodName"].str("");
  if (broName) broName->setText(brotherhood.empty() ? "- -" : engine::literal(brotherhood));
  if (broIcon) broIcon->setSprite(getSprite(army["brotherhoodIcon"].str("")));
  if (vipNr) {
    const auto points = army["vipPoints"];
    vipNr->setText(points.exists() ? "VIP " + std::to_string(i->vip->getVIPLevelByPoints(points.n())) : "");
  }
  // Special units and generals are listed after the ordinary units, in the same way.
  std::vector<ItemShown> troops;
  for (const auto group : armyGroups) {
    if (!army[group].exists()) continue;
    for (const auto& [name, unit] : army[group]) {
      const auto type = unitTypeNamed(name);
      troops.push_back(
          {.picture = type ? u->unitTexts->getUnitImageByTypePhase(*type, unit["unitPhase"].n(0)) : name,
           .count = unit["own"].n()});
    }
  }
  showRows<ItemTile>(unitList, "RTS/ArmyTile", troops);
}

}  // namespace game
