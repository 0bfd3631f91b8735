#include "screens/common/housing.h"

#include "data/numbers.h"
#include "engine/image.h"
#include "engine/text.h"
#include "texts/resource_texts.h"
#include "ui/item_tile.h"
#include "ui/stars.h"
#include "ui/text_bar.h"

namespace game {

COMPONENT(BuildingFigure);

void BuildingFigure::set(std::string_view resource, const std::string& words, float part) {
  icon->setSprite(u->resourceTexts->getResourceIcon(resource));
  bar->set(part, words);
}

COMPONENT(UnitLine);

void UnitLine::fill(const UnitLineShown& shown) {
  tile->fill({.picture = shown.picture, .isGrey = !shown.known});
  kind->setText(shown.kind);
  unit->setText(shown.name);
  count->setText(getNumberText(shown.count));
  stars->setCount(shown.stars);
}

}  // namespace game
