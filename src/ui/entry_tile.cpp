#include "ui/entry_tile.h"

#include "engine/button.h"
#include "engine/text.h"
#include "ui/amount.h"
#include "ui/cover.h"

namespace game {

COMPONENT(EntryTile);

void EntryTile::open() {
  cover->lift();
  reset->hide();
  get<engine::Button>()->setUsable(true);
}

void EntryTile::close(std::string_view why) {
  cover->lock(why);
  reset->hide();
  get<engine::Button>()->setUsable(false);
}

void EntryTile::waitForPalace(int64_t level) {
  cover->waitForPalace(level);
  reset->hide();
  get<engine::Button>()->setUsable(false);
}

void EntryTile::rest(int64_t left, int64_t gems) {
  cover->rest(left);
  price->set(gems);
  reset->show(gems > 0);
  get<engine::Button>()->setUsable(false);
}

}  // namespace game
