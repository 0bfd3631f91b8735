#include "worldmap/room_cost.h"

#include "data/numbers.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/ledger.h"
#include "ui/marks.h"

namespace game {

COMPONENT(RoomCost);

void RoomCost::fill(const Entries::value_type& price) {
  number->setText(getNumberText(-price.second));
  setCheck(*check, i->ledger->covers({price}));
}

}  // namespace game
