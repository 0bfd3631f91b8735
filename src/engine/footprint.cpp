#include "engine/footprint.h"

#include "engine/scene.h"

namespace engine {

COMPONENT(Footprint);
PROPERTIES(Footprint, {"footprint", &Footprint::setFootprint});

namespace {

struct Ground {
  Object* object;
  size_t order;  // in the tree
  float left, right, bottom, top;
};

using Pair = std::pair<Object*, Object*>;
std::vector<Pair> sharing;  // overlapping: both objects were told, and both are visible

void tell(Object& object, Call call, Object& other) {
  for (auto& component : object.components()) {
    if (!component->gets(call) || component->ended()) continue;
    component->guard(call, [&] {
      call == Call::overlapBegan ? component->overlapBegan(other) : component->overlapEnded(other);
    });
  }
}

void tellBoth(const Pair& pair, Call call) {
  tell(*pair.first, call, *pair.second);
  tell(*pair.second, call, *pair.first);
}

void collect(const Object& object, std::vector<Ground>& grounds) {
  if (!object.isVisible()) return;
  if (const auto* footprint = object.exactly<Footprint>()) {
    const Vec3 at = object.position();
    const Vec2 half = footprint->half();
    grounds.push_back({const_cast<Object*>(&object), grounds.size(), at.x - half.x, at.x + half.x,
                       at.y - half.y, at.y + half.y});
  }
  for (auto& child : object.below()) collect(*child, grounds);
}

}  // namespace

void Footprint::hidden() {
  std::vector<Pair> ended;
  std::erase_if(sharing, [&](const Pair& pair) {
    if (pair.first != &object() && pair.second != &object()) return false;
    ended.push_back(pair);
    return true;
  });
  for (const auto& pair : ended) tellBoth(pair, Call::overlapEnded);
}

void findOverlaps() {
  std::vector<Ground> grounds;
  collect(scene().root(), grounds);
  std::stable_sort(grounds.begin(), grounds.end(), [](auto& a, auto& b) { return a.left < b.left; });
  std::vector<Pair> now;
  for (size_t k = 0; k < grounds.size(); ++k)
    for (size_t n = k + 1; n < grounds.size() && grounds[n].left < grounds[k].right; ++n)
      if (grounds[k].bottom < grounds[n].top && grounds[n].bottom < grounds[k].top &&
          std::min(grounds[k].right, grounds[n].right) > grounds[n].left)
        now.push_back(grounds[k].order < grounds[n].order ? Pair{grounds[k].object, grounds[n].object}
                                                          : Pair{grounds[n].object, grounds[k].object});
  const auto has = [](const std::vector<Pair>& pairs, const Pair& pair) {
    return std::any_of(pairs.begin(), pairs.end(), [&](const Pair& other) {
      return other == pair || other == Pair{pair.second, pair.first};
    });
  };
  const auto visible = [](const Pair& pair) { return pair.first->isVisible() && pair.second->isVisible(); };
  // Any of these calls may hide an object.
  const auto before = sharing;
  for (const auto& pair : before)
    if (!has(now, pair) && std::erase(sharing, pair) > 0) tellBoth(pair, Call::overlapEnded);
  for (const auto& pair : now) {
    if (has(sharing, pair) || !visible(pair)) continue;
    tellBoth(pair, Call::overlapBegan);
    if (visible(pair))
      sharing.push_back(pair);
    else
      tellBoth(pair, Call::overlapEnded);
  }
}

}  // namespace engine
