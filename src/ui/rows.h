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

// Of a list to which new entries are added at the end; none for one that is not there.
inline std::vector<XSONObject> newestFirst(const XSONObject& list) {
  std::vector<XSONObject> entries;
  if (list.exists())
    for (const auto& [unused, entry] : list) entries.push_back(entry);
  std::ranges::reverse(entries);
  return entries;
}

inline constexpr int madeAtOnce = 20;  // rows or things in one frame; the others come in the next ones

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
  const auto& rows = list->below();
  if (engine::pointer().down && !rows.empty()) return;
  size_t place = 0;
  int made = 0;
  for (const auto& entry : entries) {
    if (place == rows.size()) {
      if (made++ == madeAtOnce) return;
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

// Shows a thing for each record, known by the record's id, and is called each frame: a thing is made when its
// record comes, filled anew while that is there, and removed when it is gone. So each keeps what is its own,
// such as the place of a slider, while others come and go. They stand in the order of their records.
//
//   void eachFrame() override { showEach<RTSMarch>(marchUI, "RTS/MarchObj", i->marches->underWay()); }
//
// The records are a tree, a map, or a list of structs of an id and a record. `Thing` is the component of the
// template, which may depend on the record: `named` is a function then. It has a `std::string id`, which is
// set before its first `fill(record)`; below `parent`, one whose id is empty belongs to somebody else. False
// while some are still to be made.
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
      if (++made > madeAtOnce) continue;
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
  return made <= madeAtOnce;
}

// The one of that id, empty while it does not stand.
template <class Thing>
engine::Ref<Thing> thingOf(const engine::Ref<engine::Object>& parent, std::string_view id) {
  for (const auto& child : parent->below())
    if (const auto thing = child->template maybe<Thing>(); thing && thing->id == id) return thing;
  return {};
}

}  // namespace game
