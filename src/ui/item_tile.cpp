#include "ui/item_tile.h"

#include "data/numbers.h"
#include "engine/image.h"
#include "engine/text.h"
#include "ui/cover.h"
#include "ui/pictures.h"

namespace game {

COMPONENT(ItemTile);

void ItemTile::created() { plain_ = get<Image>()->tint(); }

void ItemTile::fill(const ItemShown& item) {
  const auto frame = get<Image>();
  frame->setSprite(item.quality.empty() ? "tile" : getSprite("item" + item.quality + "BG"));
  frame->setTint(item.quality.empty() ? plain_ : Colour{1, 1, 1, 1});
  picture->setSprite(getSprite(item.picture));
  for (const auto& image : {frame, picture}) image->setAvailable(!item.isGrey);
  count->setText(item.count ? getNumberText(*item.count) : item.uncounted);
  level->setText(item.level == 0 ? "" : std::to_string(item.level));
}

}  // namespace game
