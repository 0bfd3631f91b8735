#include "data/entries.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "data/member_at.h"
#include "data/unit_types.h"

namespace game {
namespace {

// How "reduceData" names an amount (`told`), and where the player's tree has it (`path`). The star stands for
// the name of a scroll, an item or a unit type.
struct Row {
  std::string_view told, path;
};
constexpr Row rows[] = {{"honor", "battles.gloryMedals"},
                        {"tsCost", "playerInfo.timeSand.curPoints"},
                        {"usedGem", "playerInfo.gem"},
                        {"gem", "playerInfo.gem"},
                        {"usedStamina", "playerInfo.pvpData.currentStamina"},
                        {"resource.*", "playerInfo.*.curPoints"},
                        {"rtsItems.*", "playerInfo.rts.items.*.own"},
                        {"scroll.*", "scrolls.*.lv1Count"},
                        {"compoundScroll.*", "compoundScrolls.*.lv1Count"},
                        {"item.*", "items.*.count"},
                        {"units.*.own", "units.*.own"}};
constexpr std::string_view cooldown = "playerInfo.rts.items.*.cd", cooldownMark = "CD";

// The part of `path` that matches the star of `pattern`: empty when the pattern has no star, nullopt when the
// path does not match.
std::optional<std::string_view> nameIn(std::string_view pattern, std::string_view path) {
  const auto star = pattern.find('*');
  if (star == pattern.npos) return pattern == path ? std::optional(std::string_view()) : std::nullopt;
  if (path.size() < pattern.size() || !path.starts_with(pattern.substr(0, star)) ||
      !path.ends_with(pattern.substr(star + 1)))
    return std::nullopt;
  const auto name = path.substr(star, path.size() - pattern.size() + 1);
  return name.find('.') == name.npos ? std::optional(name) : std::nullopt;
}

std::string withName(std::string_view pattern, std::string_view name) {
  std::string path(pattern);
  if (const auto star = path.find('*'); star != path.npos) path.replace(star, 1, name);
  return path;
}

XSONObject makeNodeAt(XSONObject node, std::string_view path) {
  const auto dot = path.find('.');
  if (dot == path.npos) {
    node.AddField(path, 0);
    return node[path];
  }
  node.AddField(path.substr(0, dot), XSONObject::obj());
  return makeNodeAt(node[path.substr(0, dot)], path.substr(dot + 1));
}

}  // namespace

const Entries::value_type& entryOf(const Entries& entries, std::string_view path) {
  const auto found = std::ranges::find(entries, path, &Entries::value_type::first);
  if (found == entries.end()) throw std::out_of_range("no entry " + std::string(path));
  return *found;
}

BSONObject reduceDataOf(const Entries& entries, const XSONObject& player) {
  auto record = BSONObject::obj();
  for (const auto& [path, by] : entries) {
    if (by == 0) continue;
    if (const auto item = nameIn(cooldown, path)) {
      const auto told = withName("rtsItems.*", std::string(*item) + std::string(cooldownMark));
      makeNodeAt(record, told).SetNumber(memberAt(player, path).n());
      continue;
    }
    for (const auto& row : rows)
      if (const auto name = nameIn(row.path, path)) {
        auto amount = makeNodeAt(record, withName(row.told, *name));
        amount.SetNumber(amount.n() - by);
        break;
      }
  }
  return record;
}

Entries entriesOf(const BSONObject& reduceData, const XSONObject& player) {
  Entries entries;
  for (const auto& [told, path] : rows) {
    const auto star = told.find('*');
    if (star == told.npos) {
      if (const auto amount = reduceData[told].n(0)) {
        entries.emplace_back(path, -amount);
        if (told == "usedStamina") entries.emplace_back("playerInfo.pvpData.usedStamina", amount);
      }
      continue;
    }
    const auto things = reduceData[told.substr(0, star - 1)];
    if (!things.exists()) continue;
    for (const auto& [name, thing] : things) {
      if (name.find('.') != name.npos || (told.starts_with("units") && !unitTypeNamed(name))) continue;
      if (const auto mark = name.find(cooldownMark); told.starts_with("rtsItems") && mark != name.npos) {
        const auto until = withName(cooldown, name.substr(0, mark));
        const auto now = memberIfThere(player, until);
        if (now.exists()) entries.emplace_back(until, thing.n(0) - now.n());
      } else {
        const auto amount = star + 1 == told.size() ? thing : thing[told.substr(star + 2)];
        entries.emplace_back(withName(path, name), -amount.n(0));
      }
    }
  }
  return entries;
}

}  // namespace game
