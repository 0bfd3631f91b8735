#pragma once

#include <vector>

#include "data/key.h"
#include "data/xson_object.h"

namespace game {

struct Member {
  Key key;  // empty in an array
  XSONObject child;
};

// The children of one object or array, in their order. A large one builds an index by name at the first
// lookup.
class Members {
 public:
  Members() = default;
  Members(const Members&) = delete;
  Members& operator=(const Members&) = delete;
  ~Members() { forgetIndex(); }

  int find(const Name& name) const;  // position of the first member with that name, or -1
  void add(Key key, XSONObject child);
  void removeAt(size_t place);
  void forgetIndex();

  std::vector<Member> all;

 private:
  class Index;
  mutable Index* index_ = nullptr;
};

}  // namespace game
