#pragma once

#include <algorithm>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// The node at a path below `node`: memberAt(db, "playerInfo.money.curPoints"). An empty path gives `node`.
inline XSONObject memberAt(XSONObject node, std::string_view path) {
  while (!path.empty()) {
    const auto dot = std::min(path.find('.'), path.size());
    node = node[path.substr(0, dot)];
    path.remove_prefix(std::min(dot + 1, path.size()));
  }
  return node;
}

// The same, but gives no node, instead of throwing, when something on the path is missing.
inline XSONObject memberIfThere(const XSONObject& node, std::string_view path) {
  const auto dot = std::min(path.find('.'), path.size());
  const auto member = node.GetField(path.substr(0, dot));
  if (dot == path.size() || !member.exists()) return member;
  return memberIfThere(member, path.substr(dot + 1));
}

}  // namespace game
