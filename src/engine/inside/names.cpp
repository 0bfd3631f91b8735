#include "engine/inside/names.h"

#include "engine/object.h"

namespace engine {
namespace {

struct Key {
  const Copy* copy;
  std::string_view name;
  bool operator==(const Key&) const = default;
};
struct KeyHash {
  size_t operator()(const Key& key) const {
    return std::hash<std::string_view>()(key.name) ^
           (reinterpret_cast<size_t>(key.copy) * 0x9E3779B97F4A7C15u);
  }
};

// The `name` in a key points to the name of the first object in its list.
using Index = std::unordered_map<Key, std::vector<Object*>, KeyHash>;
Index& index() {
  static Index index;
  return index;
}

}  // namespace

const std::vector<Object*>& named(const Copy* copy, std::string_view name) {
  static const std::vector<Object*> none;
  const auto found = index().find({copy, name});
  return found == index().end() ? none : found->second;
}

void addName(const Copy* copy, Object& object) {
  if (!object.name().empty()) index()[{copy, object.name()}].push_back(&object);
}

void dropName(const Copy* copy, Object& object) {
  const auto found = index().find({copy, object.name()});
  if (found == index().end()) return;
  auto objects = std::move(found->second);
  index().erase(found);
  std::erase(objects, &object);
  if (!objects.empty()) index()[{copy, objects.front()->name()}] = std::move(objects);
}

Object* lookUp(Object& from, std::string_view name, std::string& fault) {
  const auto slash = std::min(name.find('/'), name.size());
  const auto first = name.substr(0, slash);
  Object* found = from.find(first).orNull();
  for (auto* copy = from.scope_; copy && !found; copy = copy->outer) {
    int count = 0;
    for (auto* object : named(copy, first)) {
      if (!object->isBelow(*copy->root)) continue;  // it has been removed
      found = object;
      ++count;
      if (!from.isBelow(*object)) continue;
      count = 1;  // `from` is inside this one, so no other is meant
      break;
    }
    if (count < 2) continue;
    fault = "there are two objects \"" + std::string(first) + "\"";
    return nullptr;
  }
  if (found && slash < name.size()) found = found->find(name.substr(slash + 1)).orNull();
  if (!found) fault = "there is no object \"" + std::string(name) + "\"";
  return found;
}

}  // namespace engine
