#pragma once

#include <cstring>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"

namespace game {

class SectionMarks;

// A member's name made ready for comparing: up to 15 bytes lie in the two words, a longer one leaves its hash
// there.
struct Name {
  explicit Name(std::string_view text);
  bool isLong() const { return uint8_t(high >> 56) == 0xFF; }

  std::string_view text;
  uint64_t low = 0, high = 0;
};

// The name that a member keeps. Only names over 15 bytes take memory of their own.
class Key {
 public:
  Key() = default;
  explicit Key(const Name& name);
  Key(Key&& other) noexcept : low_(std::exchange(other.low_, 0)), high_(std::exchange(other.high_, 0)) {}
  Key& operator=(Key&& other) noexcept {
    std::swap(low_, other.low_);
    std::swap(high_, other.high_);
    return *this;
  }
  ~Key() {
    if (isLong()) forget();
  }

  std::string_view text() const {
    return isLong() ? *far() : std::string_view(reinterpret_cast<const char*>(this), size_t(high_ >> 56));
  }
  Key copy() const;
  bool is(const Name& name) const {
    return high_ == name.high && (name.isLong() ? *far() == name.text : low_ == name.low);
  }
  uint64_t hash() const { return isLong() ? high_ : mix(low_, high_); }
  static uint64_t mix(uint64_t low, uint64_t high) {
    return (low ^ high * 0x9E3779B97F4A7C15u) * 0xD6E8FEB86659FD93u;
  }

 private:
  bool isLong() const { return uint8_t(high_ >> 56) == 0xFF; }
  const std::string* far() const { return reinterpret_cast<const std::string*>(low_); }
  void forget();

  uint64_t low_ = 0, high_ = 0;
};

struct Member {
  Key key;  // empty in an array
  XSONObject child;
};

// The children of one object or array, in their order. Many of them get an index by name when one is looked
// up.
class Members {
 public:
  int find(const Name& name) const;  // the first of that name, or -1
  void add(Key key, XSONObject child);
  void removeAt(size_t index);
  void forgetIndex();
  ~Members() { forgetIndex(); }

  std::vector<Member> all;

 private:
  class Index;
  mutable Index* index_ = nullptr;
};

// One value of a tree, with a way up to what holds it.
class XSONObject::Node {
 public:
  explicit Node(Type type);
  ~Node();
  Node(const Node&) = delete;
  Node& operator=(const Node&) = delete;

  static void* operator new(size_t size);
  static void operator delete(void* memory);

  static Node* of(const XSONObject& handle) { return handle.node_; }
  static XSONObject handle(Node* node) { return XSONObject(node); }

  bool holdsMembers() const { return type == Type::object || type == Type::array; }
  void become(Type other);  // text and members do not outlive the change between them
  void becomeObject();      // the elements of an array are named by their places
  XSONObject childAt(size_t place);
  void append(Key key, XSONObject child);
  void replace(size_t place, XSONObject child);
  void removeAt(size_t place);
  void changed() const;  // marks the section of the player's tree that this is in
  void becomePlayer(SectionMarks* marks);
  void leavePlayer();
  void checkThread() const;  // at the top of the player's tree: throws on a foreign thread
  std::string path() const;

  // Where the node stands: in some tree, at the top of the player's, or nowhere (then `str` is the name that
  // was looked for in the parent).
  enum class Place : uint8_t { tree, player, nowhere };

  uint32_t refs = 0;
  Type type;
  Place place = Place::tree;
  bool b = false;
  int64_t n = 0;
  union {
    Node* parent = nullptr;
    SectionMarks* marks;  // at the top of the player's tree
  };
  union {
    std::string str;
    Members members;
  };

 private:
  void adopt(Node& child);   // its way up leads here, unless that would lead it out of the player's tree
  void orphan(Node& child);  // it leaves this node
  const Node* top() const;
  std::string nameOf(const Node& child) const;
};

}  // namespace game
