#pragma once

#include <string>
#include <string_view>
#include <type_traits>

#include "data/xson_object.h"
#include "engine/component.h"
#include "engine/log.h"
#include "engine/pointer.h"
#include "engine/scene.h"

namespace game {

// Shows a row for each entry, and is called each frame: rows that stand are filled anew, missing ones made,
// spare ones removed, and the list keeps its place.
//
//   void eachFrame() override { showRows<CtlServerListItem>(itemList, "Objects/ServerListItem", servers()); }
//
// `Row` is the component of that template, which is hidden until `fill(entry)` has run; an entry that throws
// has no row. While a finger is down all rows rest, or a press meant for one entry would act on the one that
// has moved there meanwhile. What must go on then, a row shows in its own `eachFrame`.
template <class Row, class Entries>
void showRows(const engine::Ref<engine::Object>& list, std::string_view row, const Entries& entries) {
  constexpr int madeAtOnce = 20;
  const auto& rows = list->below();
  if (engine::pointer().down && !rows.empty()) return;
  size_t place = 0;
  int made = 0;
  for (const auto& entry : entries) {
    if (place == rows.size()) {
      if (made++ == madeAtOnce) return;  // the others in the next frames
      engine::make(row, *list);
    }
    auto& shown = *rows[place++];
    shown.show(engine::guarded(row, [&] {
      if constexpr (std::is_same_v<Entries, XSONObject>)
        shown.get<Row>()->fill(entry.child);
      else
        shown.get<Row>()->fill(entry);
    }));
  }
  while (rows.size() > place) rows.back()->remove();
}

}  // namespace game
