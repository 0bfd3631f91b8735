#pragma once

#include "data/xson_object.h"

namespace game {

// Removes the first elements of a list until it has at most so many.
inline void keepLast(XSONObject list, int64_t most) {
  while (list.Count() > most && list.Count() > 0) list.RemoveAt(0);
}

}  // namespace game
