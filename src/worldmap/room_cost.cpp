#include "worldmap/room_cost.h"

#include "data/numbers.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/ledger.h"
#include "ui/marks.h"

namespace game {

COMPONENT(RoomCost);

void RoomCost::fill(const Entries& price) {
  const auto& own = entryOf(price, entry);
  number->setText(getNumberText(-own.second));
  setCheck(*check, i->ledger->covers({own}));
}

}  // namespace game
