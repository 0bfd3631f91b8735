#include <gtest/gtest.h>

#include "data/lng_manager.h"
#include "data/name_lists.h"
#include "server/sample/settings.h"
#include "server/sample/tables.h"
#include "tests/words.h"

namespace game {
namespace {

// Texts whose keys code puts together from the name of a thing.
TEST(Keys, EveryThingHasItsWords) {
  const auto tables = server::staticTables(server::Pace(1)), settings = server::gameSettings(server::Pace(1));
  const int civilizations = tables["Civilizations"].Count(),
            spyLevels = tables["Buildings"]["BlackSuite"].Count();
  Names units, places;
  for (const auto& [name, unit] : tables["Units"])
    units.push_back(unit["unitType"].str() + std::to_string(unit["unitPhase"].n()));
  for (const auto& [place, none] : settings["RTSLocations"])
    if (!place.starts_with("rally")) places.push_back(std::string(place));

  const struct {
    Names things, endings;
  } families[] = {
      {tables["Buildings"].keys(), {"", "Desc", "Upgrade"}},
      {together(tables["Units"].keys(), units), {""}},
      {together(tables["Scrolls"].keys(), tables["CompoundScrolls"].keys()), {"Name", "Desc"}},
      {numbered("item", 1, int(server::materialNames.size())), {"Name"}},
      {tables["Campaigns"].keys(), {"Name", "Desc"}},
      {server::strategyNames, {"Name", "Desc"}},
      {numbered("civilizationName", 1, civilizations), {""}},
      {numbered("civilizationDesc", 1, civilizations), {""}},
      {numbered("BlackSuiteName", 1, spyLevels), {""}},
      {numbered("BlackSuiteDesc", 1, spyLevels), {""}},
      {numbered("policy", 1, 16), {"Desc"}},
      {numbered("BroBuff", 1, 13), {"Name", "Desc"}},
      {numbered("HonorGroup", 1, 10), {""}},
      {joined({"Quality"}, qualities), {""}},
      {together(policyIds, equipmentIds), {"Name"}},
      {together(policyBuffs, equipmentBuffs), {"Name"}},
      {together(together(policyItems, equipmentItems), {"pearl", "obsidian", "sceptre"}), {"Name"}},
      {settings["itemControlV2"].keys(), {"Title", "Desc"}},
      {settings["dailyTask"].keys(), {"Daily"}},
      {places, {""}},
      {settings["RTSPositions"].keys(), {"Title", "Desc"}},
      {{"accelerate", "bomb", "bigBomb", "nuke", "bio"}, {"Title", "Desc"}},
      {{"World", "Nation", "NationWar", "Match", "BroWar"}, {"ArenaDesc"}},
      {{"SoloMission", "BroMission", "NationMission"}, {"", "NotStarted", "Countdown"}},
      {joined({"Normal", "BroWar", "Arena"}, {"Atk", "Defense"}), {"Won", "Defeated"}},
      {{"CampaignAtk"}, {"Won", "Defeated"}},
      {numbered("Quote", 1, 86), {""}}};

  const auto english = wordsOf("EN");
  for (const auto& [things, endings] : families) {
    EXPECT_FALSE(things.empty());
    for (const auto& key : joined(things, endings)) EXPECT_TRUE(english.contains(key)) << key;
  }
}

// New texts are written in English first. This names those that wait for their translation.
TEST(Keys, EveryLanguageHasAllWords) {
  const auto english = wordsOf("EN");
  for (const auto language : languages) {
    const auto own = wordsOf(std::string(language));
    std::string missing;
    for (const auto& [key, word] : english)
      if (!own.contains(key)) missing += " " + key;
    EXPECT_EQ(missing, "") << language;
  }
}

}  // namespace
}  // namespace game
