#pragma once

#include <cstddef>

namespace game {

// Memory for the nodes of value trees: pieces of one size. Each thread keeps some at hand and passes what it
// has too many of to the others, so a tree may be freed on another thread than the one that built it.
class NodePool {
 public:
  static constexpr size_t pieceSize = 56;
  static void* take();
  static void give(void* piece);
};

}  // namespace game
