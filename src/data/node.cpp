#include "data/node.h"

#include "data/secrets.h"
#include "data/tree_watcher.h"

#if defined(__SANITIZE_ADDRESS__)
#include <sanitizer/asan_interface.h>
#endif

namespace game {

XSONObject::Node::~Node() {
  if (isWatched) numberGuard().forget(this);
  if (place == Place::nowhere && parent) {
    const XSONObject last(parent);
    --parent->refs;
  }
  if (holdsMembers()) {
    for (auto& member : members.all) orphan(*member.child.node_);
    members.~Members();
  } else {
    str.~basic_string();
  }
}

void XSONObject::Node::remove(Node* node) {
  const auto number = node->placeInBlock;
  if (number == 0) return delete node;
  node->~Node();
#if defined(__SANITIZE_ADDRESS__)
  __asan_poison_memory_region(node, sizeof *node);
#endif
  NodeBlocks::leave(NodeBlocks::blockOf(node, number), 1);
}

void XSONObject::Node::become(Type other) {
  const bool held = holdsMembers();
  type = other;
  if (held == holdsMembers()) return;
  if (held) {
    for (auto& member : members.all) orphan(*member.child.node_);
    members.~Members();
    new (&str) std::string;
  } else {
    str.~basic_string();
    new (&members) Members;
  }
}

void XSONObject::Node::becomeObject() {
  if (type == Type::array) {
    members.forgetIndex();
    for (size_t k = 0; k < members.all.size(); ++k) members.all[k].key = Key(Name(std::to_string(k)));
  }
  become(Type::object);
}

// A child that several trees share may have lost its `parent`, or have one in a part that has left a watched
// tree. Access from this node sets it again.
XSONObject XSONObject::Node::childAt(size_t place) {
  const auto& child = members.all[place].child;
  auto& node = *child.node_;
  if (node.parent != this && (!node.parent || node.top()->place != Place::root)) adopt(node);
  return child;
}

void XSONObject::Node::append(Key key, XSONObject child) {
  adopt(*child.node_);
  members.add(std::move(key), std::move(child));
}

void XSONObject::Node::replace(size_t place, XSONObject child) {
  auto& old = members.all[place].child;
  orphan(*old.node_);
  adopt(*child.node_);
  old = std::move(child);
}

void XSONObject::Node::removeAt(size_t place) {
  orphan(*members.all[place].child.node_);
  members.removeAt(place);
}

const XSONObject::Node* XSONObject::Node::top() const {
  const Node* node = this;
  while (node->place != Place::root && node->parent) node = node->parent;
  return node;
}

void XSONObject::Node::adopt(Node& child) {
  if (child.place == Place::root) return;
  if (child.parent && child.top()->place == Place::root && top()->place != Place::root) return;
  child.parent = this;
}

void XSONObject::Node::orphan(Node& child) {
  if (child.place == Place::tree && child.parent == this) child.parent = nullptr;
}

void XSONObject::Node::becomeRoot(TreeWatcher* theirs) {
  place = theirs ? Place::root : Place::tree;
  parent = nullptr;
  if (theirs) watcher = theirs;
}

void XSONObject::Node::checkThread() const { watcher->checkThread(); }

void XSONObject::Node::changed(std::string_view member) const {
  if (isWatched) numberGuard().seal(this, n);
  const Node *node = this, *below = nullptr;
  while (node->place != Place::root) {
    if (!node->parent) return;
    below = std::exchange(node, node->parent);
  }
  node->checkThread();
  node->watcher->changed(below ? node->nameOf(*below) : member);
}

std::string XSONObject::Node::nameOf(const Node& child) const {
  if (place == Place::nowhere || !holdsMembers()) return {};
  for (size_t k = 0; k < members.all.size(); ++k)
    if (members.all[k].child.node_ == &child)
      return type == Type::array ? std::to_string(k) : std::string(members.all[k].key.text());
  return {};
}

std::string XSONObject::Node::path() const {
  if (place == Place::root || !parent) return place == Place::nowhere ? str : "$";
  auto above = parent->path();
  // Names below a secret are secret, too: saved cards are named by their card numbers.
  if (isSecret(above.substr(above.rfind('.') + 1))) return above;
  return above + "." + (place == Place::nowhere ? str : parent->nameOf(*this));
}

static_assert(sizeof(XSONObject::Node) % alignof(XSONObject::Node) == 0);

void NodeBlocks::open() {
  close();
  size_ = std::exchange(next_, std::min(next_ * 8, most));
  block_ = new (::operator new(sizeof(Block) + size_ * sizeof(XSONObject::Node))) Block{size_};
}

void NodeBlocks::close() {
  if (block_ && used_ < size_) leave(block_, size_ - used_);
  used_ = 0;
}

// `unfreed` is shared by all threads, and slow to change: each thread sums up the places of one block that
// it frees, and subtracts them together.
struct NodeBlocks::Left {
  Block* block = nullptr;
  size_t places = 0;

  ~Left() { tell(); }
  void tell() {
    if (block && block->unfreed.fetch_sub(places) == places) ::operator delete(block);
    block = nullptr;
    places = 0;
  }
};

void NodeBlocks::leave(Block* block, size_t places) {
  static thread_local Left left;
  if (left.block != block) left.tell();
  left.block = block;
  left.places += places;
  if (block->unfreed == left.places) left.tell();
}

}  // namespace game
