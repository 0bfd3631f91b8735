#include "data/node.h"

#include <bit>

#include "data/node_pool.h"
#include "data/sections.h"

namespace game {

static_assert(std::endian::native == std::endian::little, "a key keeps its length in its last byte");

Name::Name(std::string_view text) : text(text) {
  constexpr size_t near = 15;
  if (text.size() <= near) {
    char bytes[16] = {};
    std::memcpy(bytes, text.data(), text.size());
    bytes[near] = char(text.size());
    std::memcpy(&low, bytes, 8);
    std::memcpy(&high, bytes + 8, 8);
  } else {
    high = std::hash<std::string_view>{}(text) | uint64_t(0xFF) << 56;
  }
}

Key::Key(const Name& name) : low_(name.low), high_(name.high) {
  if (name.isLong()) low_ = reinterpret_cast<uint64_t>(new std::string(name.text));
}

Key Key::copy() const {
  Key copy;
  copy.low_ = isLong() ? reinterpret_cast<uint64_t>(new std::string(*far())) : low_;
  copy.high_ = high_;
  return copy;
}

void Key::forget() { delete far(); }

// Where each name stands, in a table of at least twice as many places. Members of one name follow each other
// in their order, so the first is found first.
class Members::Index {
 public:
  explicit Index(const std::vector<Member>& all) : places_(std::bit_ceil(all.size() * 2 + 2), free) {
    for (size_t k = 0; k < all.size(); ++k) add(all[k].key, int(k));
  }

  bool hasRoom(size_t count) const { return count * 2 <= places_.size(); }

  void add(const Key& key, int position) {
    size_t place = first(key.hash());
    while (places_[place] != free) place = next(place);
    places_[place] = position;
  }

  int find(const Name& name, const std::vector<Member>& all) const {
    const auto hash = name.isLong() ? name.high : Key::mix(name.low, name.high);
    for (size_t place = first(hash); places_[place] != free; place = next(place))
      if (places_[place] >= 0 && all[size_t(places_[place])].key.is(name)) return places_[place];
    return -1;
  }

  void remove(int position) {
    for (int& place : places_) place = place == position ? removed : place - (place > position);
  }

 private:
  static constexpr int free = -1, removed = -2;
  size_t first(uint64_t hash) const { return (hash * 0x9E3779B97F4A7C15u >> 32) & (places_.size() - 1); }
  size_t next(size_t place) const { return (place + 1) & (places_.size() - 1); }

  std::vector<int> places_;
};

int Members::find(const Name& name) const {
  constexpr size_t few = 24;
  if (all.size() > few) {
    if (!index_) index_ = new Index(all);
    return index_->find(name, all);
  }
  for (size_t k = 0; k < all.size(); ++k)
    if (all[k].key.is(name)) return int(k);
  return -1;
}

void Members::add(Key key, XSONObject child) {
  all.push_back({std::move(key), std::move(child)});
  if (!index_) return;
  if (index_->hasRoom(all.size()))
    index_->add(all.back().key, int(all.size()) - 1);
  else
    forgetIndex();
}

void Members::removeAt(size_t position) {
  all.erase(all.begin() + ptrdiff_t(position));
  if (index_) index_->remove(int(position));
}

void Members::forgetIndex() { delete std::exchange(index_, nullptr); }

XSONObject::Node::Node(Type type) : type(type) {
  if (holdsMembers())
    new (&members) Members;
  else
    new (&str) std::string;
}

XSONObject::Node::~Node() {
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

static_assert(sizeof(XSONObject::Node) <= NodePool::pieceSize);
void* XSONObject::Node::operator new(size_t) { return NodePool::take(); }
void XSONObject::Node::operator delete(void* memory) { NodePool::give(memory); }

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

// A child that left another place of the tree has lost its way up; here it finds it again.
XSONObject XSONObject::Node::childAt(size_t place) {
  const auto& child = members.all[place].child;
  if (!child.node_->parent) adopt(*child.node_);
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
  while (node->place != Place::player && node->parent) node = node->parent;
  return node;
}

void XSONObject::Node::adopt(Node& child) {
  if (child.place == Place::player) return;
  if (child.parent && child.top()->place == Place::player && top()->place != Place::player) return;
  child.parent = this;
}

void XSONObject::Node::orphan(Node& child) {
  if (child.place == Place::tree && child.parent == this) child.parent = nullptr;
}

void XSONObject::Node::becomePlayer(SectionMarks* theirs) {
  place = Place::player;
  marks = theirs;
}

void XSONObject::Node::leavePlayer() {
  place = Place::tree;
  parent = nullptr;
}

void XSONObject::Node::checkThread() const { marks->checkThread(); }

void XSONObject::Node::changed() const {
  const Node *node = this, *section = nullptr;
  while (node->place != Place::player) {
    if (!node->parent) return;
    section = std::exchange(node, node->parent);
  }
  node->checkThread();
  if (section) node->marks->setWritable(node->nameOf(*section));
}

std::string XSONObject::Node::nameOf(const Node& child) const {
  if (place == Place::nowhere || !holdsMembers()) return {};
  for (size_t k = 0; k < members.all.size(); ++k)
    if (members.all[k].child.node_ == &child)
      return type == Type::array ? std::to_string(k) : std::string(members.all[k].key.text());
  return {};
}

std::string XSONObject::Node::path() const {
  if (place == Place::player || !parent) return place == Place::nowhere ? str : "$";
  return parent->path() + "." + (place == Place::nowhere ? str : parent->nameOf(*this));
}

}  // namespace game
