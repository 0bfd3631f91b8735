#pragma once

#include <string_view>

#include "data/xson_object.h"

namespace game {

// Finds a record by its id in a list: elementWith(messages, "umid", id). Returns the first match, or no node.
inline XSONObject elementWith(const XSONObject& list, std::string_view member, std::string_view id) {
  for (const auto& [none, element] : list)
    if (element[member].str("") == id) return element;
  return {};
}

inline bool removeElementWith(XSONObject list, std::string_view member, std::string_view id) {
  for (int k = 0; k < list.Count(); ++k)
    if (list[k][member].str("") == id) {
      list.RemoveAt(k);
      return true;
    }
  return false;
}

}  // namespace game
