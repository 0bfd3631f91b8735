#include "rules/quest_rules.h"

#include <algorithm>

#include "data/database.h"
#include "data/inventory_kinds.h"
#include "data/scroll_power.h"
#include "rules/brotherhood.h"
#include "rules/units.h"

namespace game {
namespace {

// Counters of civilizations: the civilization's number follows the name, as in civStat3.
constexpr std::pair<std::string_view, const char*> civilizationStates[] = {{"civUnlocked", "unlocked"},
                                                                           {"civStat", "curStat"}};

}  // namespace

const QuestRules::Category QuestRules::categories[] = {
    {"scrolls", &QuestRules::hasUnit, &QuestRules::raisesScroll},
    {"compoundScrolls", &QuestRules::hasUnit, &QuestRules::raisesScroll},
    {"buildings", &QuestRules::isAtLevel, &QuestRules::reachesTarget},
    {"civilizations", &QuestRules::hasCivilization, &QuestRules::learnsCivilization},
    {"battles", &QuestRules::isAtLevel, &QuestRules::reachesTarget},
    {"gloryMedals", &QuestRules::isFromLevelOn, &QuestRules::reachesTarget},
    {"strategy", &QuestRules::isAtLevel, &QuestRules::reachesTarget},
    {"interact", &QuestRules::isFromLevelOn, &QuestRules::reachesTarget},
    {"council", &QuestRules::isFromLevelOn, nullptr}};

bool QuestRules::holds(const XSONObject& row, Condition Category::*which) const {
  const auto* category = std::ranges::find(categories, row["category"].str(), &Category::name);
  if (category == std::end(categories)) return false;
  const auto condition = category->*which;
  return condition && (this->*condition)(row);
}

bool QuestRules::isGuideTaskDone(const XSONObject& row) const {
  constexpr std::string_view counted[] = {"campLv",    "bankLv",      "treasuryLv",
                                          "factoryLv", "warehouseLv", "evolutionLabLv"};
  auto target = row["targetObj"].str();
  if (std::ranges::find(counted, target) != std::end(counted))
    target.replace(target.size() - 2, 2, "Nr");
  else if (target != "palaceLv")
    return false;
  return counter(target) >= row["targetLv"].n();
}

std::vector<std::string> QuestRules::faults(const XSONObject& row) const {
  const auto category = row["category"].str(), target = row["targetObj"].str();
  const auto* known = std::ranges::find(categories, category, &Category::name);
  if (known == std::end(categories) || !known->ends) return {};
  if (const auto* kind = inventoryKind(category.substr(0, category.size() - 1))) {
    const auto id = std::string(kind->name) + target;
    const auto scroll = i->d->db[kind->table][id];
    if (!scroll.exists()) return {id + " is nowhere"};
    const auto& unit = scroll["unlockUnit"].str();
    if (unit == row["unlockObj"].str()) return {};
    return {id + " belongs to " + unit};
  }
  std::string begins = row["unlockObj"].str(""), ends = target;
  if (category == "civilizations") {
    begins = "civUnlocked" + std::to_string(row["unlockLv"].n());
    ends = "civStat" + target;
  }
  std::vector<std::string> found;
  for (const auto& name : {begins, ends}) {
    try {
      counter(name);
    } catch (const MissingField&) {
      found.push_back(name + " is nowhere");
    }
  }
  return found;
}

bool QuestRules::isAtLevel(const XSONObject& row) const {
  return counter(row["unlockObj"].str()) == row["unlockLv"].n();
}
bool QuestRules::isFromLevelOn(const XSONObject& row) const {
  return counter(row["unlockObj"].str()) >= row["unlockLv"].n();
}
bool QuestRules::hasUnit(const XSONObject& row) const {
  const auto& unit = row["unlockObj"].str();
  return unit == "any" || i->units->isUnitActive(unit);
}
bool QuestRules::hasCivilization(const XSONObject& row) const {
  return counter("civUnlocked" + std::to_string(row["unlockLv"].n())) == 1;
}

bool QuestRules::reachesTarget(const XSONObject& row) const {
  return counter(row["targetObj"].str()) >= row["targetLv"].n();
}
bool QuestRules::learnsCivilization(const XSONObject& row) const {
  return counter("civStat" + row["targetObj"].str()) == 1;
}
// The category is the name of a section of the player's tree.
bool QuestRules::raisesScroll(const XSONObject& row) const {
  const auto& section = row["category"].str();
  const auto& kind = section == scrollKind.section ? scrollKind : compoundScrollKind;
  const auto power = numberIn(i->d->db, kind, std::string(kind.name) + row["targetObj"].str(), "power");
  return scrollPowerToQuality(power) >= row["targetLv"].n();
}

// A number of the player by its name in the table "Tasks"; throws for an unknown name.
int64_t QuestRules::counter(const std::string& name) const {
  if (name == "ubid") return i->brotherhood->isPlayerInBrotherhood();
  const auto& db = i->d->db;
  for (const auto& [state, member] : civilizationStates)
    if (name.starts_with(state))
      return db["civilizations"]["civilization" + name.substr(state.size())][member].n();
  if (const auto strategy = db["strategies"][name]; strategy.exists()) return strategy["strength"].n();
  for (const char* section : {"buildings", "battles"})
    if (const auto number = db[section][name]; number.exists()) return number.n();
  return db["playerInfo"][name].n();
}

}  // namespace game
