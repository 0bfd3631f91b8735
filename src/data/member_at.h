#pragma once

#include <algorithm>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// What stands at a path below a node: memberAt(db, "playerInfo.money.curPoints"). An empty path is the node.
inline XSONObject memberAt(XSONObject node, std::string_view path) {
  while (!path.empty()) {
    const auto dot = std::min(path.find('.'), path.size());
    node = node[path.substr(0, dot)];
    path.remove_prefix(std::min(dot + 1, path.size()));
  }
  return node;
}

}  // namespace game
