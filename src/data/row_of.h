#pragma once

#include <stdexcept>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace game {

// Finds the row of a table that belongs to one value of an enum. Each row names its value, so their order
// does not matter. Throws when there is no such row, and says which one is missing.
//
//   constexpr std::pair<Tone, const char*> plates[] = {{Tone::plain, "toastPlain"}, ...};
//   colourNamed(rowOf(plates, line.tone))
//   rowOf(terms, &Terms::bet, bet).price
template <class Row, size_t n, class Case>
constexpr const Row& rowOf(const Row (&rows)[n], Case Row::*member, std::type_identity_t<Case> wanted) {
  for (const auto& row : rows)
    if (row.*member == wanted) return row;
  throw std::out_of_range(std::string("no row for case ") + std::to_string(int(wanted)) + " of " +
                          typeid(Case).name());
}

template <class Case, class Value, size_t n>
constexpr const Value& rowOf(const std::pair<Case, Value> (&rows)[n], std::type_identity_t<Case> wanted) {
  return rowOf(rows, &std::pair<Case, Value>::first, wanted).second;
}

}  // namespace game
