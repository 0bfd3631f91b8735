#pragma once

#include <algorithm>
#include <atomic>
#include <string>
#include <string_view>

#include "data/members.h"
#include "data/number_guard.h"
#include "data/xson_object.h"

namespace game {

class TreeWatcher;

// One node of a value tree. It knows its parent.
class XSONObject::Node {
 public:
  explicit Node(Type type) : type(type) {
    if (holdsMembers())
      new (&members) Members;
    else
      new (&str) std::string;
  }
  ~Node();
  Node(const Node&) = delete;
  Node& operator=(const Node&) = delete;

  static void remove(Node* node);  // also one from a block

  static Node* of(const XSONObject& handle) { return handle.node_; }
  static XSONObject handle(Node* node) { return XSONObject(node); }

  bool holdsMembers() const { return type == Type::object || type == Type::array; }
  void become(Type other);  // drops the text or the members when the new type cannot have them
  void becomeObject();      // the elements of an array are named by their places
  XSONObject childAt(size_t place);
  void append(Key key, XSONObject child);
  void replace(size_t place, XSONObject child);
  void removeAt(size_t place);
  // Tells the tree's watcher; at the root, `member` is what was changed.
  void changed(std::string_view member = {}) const;
  void becomeRoot(TreeWatcher* watcher);  // of a watched tree; null ends the watching
  void checkThread() const;               // at the root of a watched tree: throws on a foreign thread
  std::string path() const;

  // Where the node stands: in some tree, at the root of one that is watched, or nowhere (then `str` is the
  // name that was looked for in the parent).
  enum class Place : uint8_t { tree, root, nowhere };

  uint32_t refs = 0;
  uint16_t placeInBlock = 0;  // from 1; 0 without a block
  Type type;
  Place place : 6 = Place::tree;
  bool isWatched : 1 = false;  // the number guard watches `n`
  bool b : 1 = false;
  MaskedNumber n;
  union {
    Node* parent = nullptr;
    TreeWatcher* watcher;  // at a root
  };
  union {
    std::string str;
    Members members;
  };

 private:
  void adopt(Node& child);   // sets its `parent`, unless that would lead it out of a watched tree
  void orphan(Node& child);  // clears its `parent`
  const Node* top() const;
  std::string nameOf(const Node& child) const;
};

// Allocates the nodes of a tree in blocks, so that walking it later is fast. Nodes may be freed on any
// thread; a block is freed when all its nodes are, and every thread has subtracted its part from `unfreed`.
class NodeBlocks {
 public:
  explicit NodeBlocks(size_t expected) : next_(std::clamp<size_t>(expected, 4, most)) {}
  ~NodeBlocks() { close(); }
  NodeBlocks(const NodeBlocks&) = delete;
  NodeBlocks& operator=(const NodeBlocks&) = delete;

  XSONObject make(XSONObject::Type type) {
    if (used_ == size_) open();
    auto* node = new (place(block_, ++used_)) XSONObject::Node(type);
    node->placeInBlock = uint16_t(used_);
    return XSONObject::Node::handle(node);
  }

 private:
  friend class XSONObject::Node;
  struct Block {
    std::atomic<size_t> unfreed;  // places whose node is not freed yet
  };
  struct Left;
  static constexpr size_t most = 1024;

  static XSONObject::Node* place(Block* block, size_t number) {
    return reinterpret_cast<XSONObject::Node*>(block + 1) + number - 1;
  }
  static Block* blockOf(XSONObject::Node* node, size_t number) {
    return reinterpret_cast<Block*>(node - number + 1) - 1;
  }
  static void leave(Block* block, size_t places);
  void open();
  void close();

  Block* block_ = nullptr;
  size_t size_ = 0, used_ = 0, next_;
};

}  // namespace game
