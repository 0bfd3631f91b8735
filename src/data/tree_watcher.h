#pragma once

#include <string_view>

#include "data/xson_object.h"

namespace game {

// Is told of every change in the tree that it watches.
class TreeWatcher {
 public:
  TreeWatcher() = default;
  TreeWatcher(const TreeWatcher&) = delete;
  TreeWatcher& operator=(const TreeWatcher&) = delete;

  // Watches this tree instead of the one before; an empty handle ends the watching.
  void watch(const XSONObject& root);

 protected:
  ~TreeWatcher() { watch({}); }
  const XSONObject& root() const { return root_; }

 private:
  friend class XSONObject::Node;
  virtual void changed(std::string_view member) = 0;  // `member` of the root is or holds what has changed
  virtual void checkThread() const {}  // called when the root is used and before each `changed`; may throw

  XSONObject root_;
};

}  // namespace game
