#pragma once

#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/routine.h"
#include "engine/scene.h"

namespace game {

// Makes a row for each entry, in place of those that stand in the list; some a frame, so that a long list
// does not stall the game. `Row` is the component of the template that shows an entry; the template is hidden
// until it does.
//
//   start(fillRows<CtlServerListItem>(itemList, "Objects/ServerListItem", servers));
template <class Row, class Entry>
engine::Routine fillRows(engine::Ref<engine::Object> list, std::string row, std::vector<Entry> entries) {
  constexpr size_t rowsAFrame = 30;
  for (auto& old : list->children()) old->remove();
  engine::Ref<engine::Object> first;
  for (size_t k = 0; k < entries.size(); ++k) {
    const auto made = engine::make(row, *list);
    made->template get<Row>()->fill(entries[k]);
    made->show();
    if (k == 0) first = made;
    if (k % rowsAFrame != 0) continue;
    co_await engine::nextFrame();
    const auto& rows = list->below();
    if (rows.empty() || rows.front().get() != first.orNull()) co_return;  // it is being filled anew
  }
}

}  // namespace game
