#include "tests/rules/growth.h"

namespace game {
namespace {

TEST_F(Growth, CivilizationsFollowTheirForerunnersAndStrengthenOnce) {
  using enum Civilizations::State;
  info()["civilizationRes"].SetField("curPoints", 5000);
  auto& civilizations = *i->civilizations;
  EXPECT_FALSE(civilizations.evolve(2));
  EXPECT_TRUE(civilizations.evolve(1));
  EXPECT_FALSE(civilizations.evolve(1));
  add("EvolutionLab", 1);
  pass(dayMs);
  pass(0);
  EXPECT_EQ(civilizations.getState(1), evolved);
  EXPECT_EQ(civilizations.getState(2), open);
  EXPECT_EQ(civilizations.getState(3), locked);
  EXPECT_EQ(civilizations.getForerunner(3), 2);

  db()["units"]["heavyInfantry"].SetField("atk", 20);
  const auto left = has("civilizationRes") - civilizations.getPrice(2), prestige = info()["prestige"].n();
  EXPECT_TRUE(civilizations.evolve(2));
  EXPECT_TRUE(civilizations.finishNow(2));
  EXPECT_FALSE(civilizations.finishNow(2));
  EXPECT_FALSE(civilizations.evolve(2));
  EXPECT_EQ(db()["units"]["heavyInfantry"]["atk"].n(), 25);
  EXPECT_EQ(has("civilizationRes"), left);
  EXPECT_EQ(info()["prestige"].n(), prestige + db()["Civilizations"]["civilization2"]["expGained"].n());

  db()["Civilizations"]["civilization4"].SetField("preID", "1$2");
  for (const auto& [name, unknownOne] : {std::pair("civilization5", "1$99"), {"civilization6", "1$none"}}) {
    db()["Civilizations"][name].SetField("preID", unknownOne);
    db()["Civilizations"][name].SetField("evolutionLabLv", 1);
  }
  pass(0);
  EXPECT_EQ(civilizations.getState(4), open);
  EXPECT_EQ(civilizations.getState(5), locked);
  EXPECT_EQ(civilizations.getState(6), locked);
  EXPECT_EQ(civilizations.getState(99), unknown);
}

}  // namespace
}  // namespace game
