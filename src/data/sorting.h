#pragma once

#include <algorithm>
#include <map>
#include <string>

#include "data/xson_object.h"

namespace game {

enum class Sorting { ascending, descending };

// Sorts keys by a value that a table holds for each: std::sort(all(keys), UCIDStarComparer{stars}). A key
// that the table lacks throws.
template <class Number, Sorting sorting>
struct KeyComparer {
  const std::map<std::string, Number>& values;

  bool operator()(const std::string& x, const std::string& y) const {
    const Number a = values.at(x), b = values.at(y);
    return sorting == Sorting::ascending ? a < b : b < a;
  }
};

using ScrollPhaseComparer = KeyComparer<int32_t, Sorting::ascending>;
using ShopOrderComparer = KeyComparer<int32_t, Sorting::ascending>;
using UCIDDistanceComparer = KeyComparer<float, Sorting::ascending>;
using UCIDPUComparer = KeyComparer<int64_t, Sorting::ascending>;
using UCIDStarComparer = KeyComparer<int32_t, Sorting::descending>;
using IDValueComparer = KeyComparer<int32_t, Sorting::descending>;
using UnitComparer = KeyComparer<int32_t, Sorting::descending>;

// The name of a tree's member as a template argument.
template <size_t size>
struct MemberName {
  constexpr MemberName(const char (&name)[size]) { std::copy_n(name, size, text); }
  char text[size];
};

// Sorts the members of a brotherhood: the president first, then by the number called `name`, highest first.
template <MemberName name>
struct MemberComparer {
  bool operator()(const XSONObject& x, const XSONObject& y) const {
    const bool first = x["president"].n() == 1, second = y["president"].n() == 1;
    if (first || second) return first && !second;
    return x[name.text].n() > y[name.text].n();
  }
};

using MemberContributionComparer = MemberComparer<"contribution">;
using MemberHonorComparer = MemberComparer<"gloryMedals">;
using MemberWarPointsComparer = MemberComparer<"warPoints">;

}  // namespace game
