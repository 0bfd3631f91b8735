#include "screens/buildings/building_portrait.h"

#include "engine/image.h"
#include "engine/text.h"
#include "texts/building_texts.h"

namespace game {

COMPONENT(BuildingPortrait);

void BuildingPortrait::show(std::string_view type, int64_t level) {
  building->setSprite(u->buildingTexts->getBuildingSprite(type, level));
  lv->setText(text("Lv", {std::to_string(level)}));
}

}  // namespace game
