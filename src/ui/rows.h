#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "data/xson_object.h"
#include "engine/component.h"
#include "engine/log.h"
#include "engine/pointer.h"
#include "engine/scene.h"

namespace game {

// Returns the entries of a list that grows at its end, newest first; empty when the list does not exist.
inline std::vector<XSONObject> newestFirst(const XSONObject& list) {
  std::vector<XSONObject> entries;
  if (list.exists())
    for (const auto& [unused, entry] : list) entries.push_back(entry);
  std::ranges::reverse(entries);
  return entries;
}

inline constexpr int madePerFrame = 20;  // rows or objects made per frame; the rest follow in the next frames

// Shows one row per entry. Call it each frame: existing rows are refilled, missing ones made, surplus ones
// removed, and the list keeps its scroll position.
//
//   void eachFrame() override { showRows<CtlServerListItem>(itemList, "Objects/ServerListItem", servers()); }
//
// `Row` is the component of the template; a row whose `fill(entry)` throws is hidden. While a finger is down,
// no row changes: a press meant for one entry could otherwise act on another that has moved there. A
// countdown, or whatever else must not pause then, belongs in the row's own `eachFrame`.
template <class Row, class Entries>
void showRows(const engine::Ref<engine::Object>& list, std::string_view row, const Entries& entries) {
  const auto& rows = list->below();
  if (engine::pointer().down && !rows.empty()) return;
  size_t place = 0;
  int made = 0;
  for (const auto& entry : entries) {
    if (place == rows.size()) {
      if (made++ == madePerFrame) return;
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

// Shows one object per record, matched by the record's id. Call it each frame: an object is made for a new
// record, refilled while the record exists, and removed with it. So each keeps its own state, such as the
// position of a slider, while others come and go. The objects are ordered like their records.
//
//   void eachFrame() override { showEach<RTSMarch>(marchUI, "RTS/MarchObj", i->marches->underWay()); }
//
// `records` is a tree, a map, or a list of structs of an id and a record. `Thing` is the component of the
// template; `named` is the template's name, or a function that chooses it for a record. `Thing` has a
// `std::string id`, which is set before its first `fill(record)`; children of `parent` whose id is empty are
// left alone. Returns false while some objects are still to be made.
template <class Thing, class Template, class Records>
bool showEach(const engine::Ref<engine::Object>& parent, const Template& named, const Records& records) {
  struct Shown {
    engine::Object* object = nullptr;
    bool hasRecord = false;
  };
  std::map<std::string, Shown, std::less<>> things;
  for (const auto& child : parent->below())
    if (const auto thing = child->template maybe<Thing>(); thing && !thing->id.empty())
      things[thing->id].object = child.get();
  size_t place = 0;
  int made = 0;
  for (const auto& [id, record] : records) {
    auto& shown = things[id];
    if (std::exchange(shown.hasRecord, true)) continue;
    if (!shown.object) {
      if (++made > madePerFrame) continue;
      if constexpr (std::is_invocable_v<Template, decltype(record)>)
        shown.object = engine::make(named(record), *parent).orNull();
      else
        shown.object = engine::make(named, *parent).orNull();
    }
    engine::Object& object = *shown.object;
    const auto thing = object.get<Thing>();
    thing->id = id;
    object.show(engine::guarded(id, [&, &record = record] { thing->fill(record); }));
    if (const auto& below = parent->below(); place < below.size() && below[place].get() != &object)
      object.setOrder(int(place));
    ++place;
  }
  for (const auto& [id, shown] : things)
    if (!shown.hasRecord) shown.object->remove();
  return made <= madePerFrame;
}

// Returns the child with this id that `showEach` has made; empty when there is none.
template <class Thing>
engine::Ref<Thing> thingOf(const engine::Ref<engine::Object>& parent, std::string_view id) {
  for (const auto& child : parent->below())
    if (const auto thing = child->template maybe<Thing>(); thing && thing->id == id) return thing;
  return {};
}

}  // namespace game
