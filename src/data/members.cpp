#include "data/members.h"

#include <bit>

namespace game {

// A hash table from names to positions, with linear probing. At least half of its places stay free, so that
// each search ends. Of several members with the same name the first must be found first; therefore the place
// of a removed member is never used again.
class Members::Index {
 public:
  explicit Index(const std::vector<Member>& all) : places_(std::bit_ceil(all.size() * 2 + 2), free) {
    for (size_t k = 0; k < all.size(); ++k) add(all[k].key, int(k));
  }

  bool hasRoom() const { return (used_ + 1) * 2 <= places_.size(); }

  void add(const Key& key, int position) {
    size_t place = key.hash() & mask();
    while (places_[place] != free) place = (place + 1) & mask();
    places_[place] = position;
    ++used_;
  }

  int find(const Name& name, const std::vector<Member>& all) const {
    for (size_t place = name.hash() & mask(); places_[place] != free; place = (place + 1) & mask())
      if (places_[place] >= 0 && all[size_t(places_[place])].key.is(name)) return places_[place];
    return -1;
  }

  void remove(int position) {
    for (int& place : places_) place = place == position ? removed : place - (place > position);
  }

 private:
  static constexpr int free = -1, removed = -2;
  size_t mask() const { return places_.size() - 1; }

  std::vector<int> places_;
  size_t used_ = 0;  // places taken, including those of removed members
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
  if (index_->hasRoom())
    index_->add(all.back().key, int(all.size()) - 1);
  else
    forgetIndex();
}

void Members::removeAt(size_t place) {
  all.erase(all.begin() + ptrdiff_t(place));
  if (index_) index_->remove(int(place));
}

void Members::forgetIndex() { delete std::exchange(index_, nullptr); }

}  // namespace game
