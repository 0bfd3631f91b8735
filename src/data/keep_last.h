#pragma once

#include "data/xson_object.h"

namespace game {

// Removes the first elements of a list until at most `most` are left.
inline void keepLast(XSONObject list, int64_t most) {
  while (list.Count() > most && list.Count() > 0) list.RemoveAt(0);
}

// The same, but removes only elements for which `mayGo` returns true.
template <class MayGo>
void keepLast(XSONObject list, int64_t most, MayGo mayGo) {
  for (int k = 0; list.Count() > most && k < list.Count();) mayGo(list[k]) ? list.RemoveAt(k) : void(++k);
}

}  // namespace game
