#include "data/tree_watcher.h"

#include "data/node.h"

namespace game {

void TreeWatcher::watch(const XSONObject& root) {
  if (auto* before = XSONObject::Node::of(root_)) before->becomeRoot(nullptr);
  root_ = root;
  if (auto* now = XSONObject::Node::of(root_)) now->becomeRoot(this);
}

}  // namespace game
