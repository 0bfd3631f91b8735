#include "data/name_lists.h"

#include <algorithm>

namespace game {

Names joined(const Names& first, const Names& second) {
  Names all;
  for (const auto& begin : first)
    for (const auto& end : second) all.push_back(begin + end);
  return all;
}

Names numbered(std::string_view prefix, int from, int to, std::string_view ending) {
  Names all;
  for (int n = from; n <= to; ++n)
    all.push_back(std::string(prefix) + std::to_string(n) + std::string(ending));
  return all;
}

Names together(Names first, const Names& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

bool isOneOf(const Names& names, std::string_view name) {
  return std::ranges::find(names, name) != names.end();
}

void fill(XSONObject object, const Names& names, const XSONObject& value) {
  for (const auto& name : names) object.SetField(name, value.clone());
}

XSONObject filled(const Names& names, const XSONObject& value) {
  auto object = XSONObject::obj();
  fill(object, names, value);
  return object;
}

}  // namespace game
