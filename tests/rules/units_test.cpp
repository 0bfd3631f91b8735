#include "rules/training.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Armies : public Ruled {
 protected:
  void own(const char* type, int phase, int64_t number) {
    db()["units"][type].SetField("unitPhase", phase);
    db()["units"][type].SetField("own", number);
  }
};

TEST_F(Armies, TakeRoomByTheirPhase) {
  own("heavyInfantry", 0, 99);
  own("lightInfantry", 1, 10);
  own("cavalry", 1, 5);
  own("airForce", 2, 7);  // there is no such unit
  EXPECT_EQ(i->units->updateCurrentPopulation(), 20);
  EXPECT_EQ(info()["currentPopulation"].n(), 20);
  own("lightInfantry", 2, 0);
  for (const auto& [unit, active, unlocked] :
       {std::tuple{"Archer", false, true}, {"Crossbowman", true, true}, {"Longbowman", false, false}}) {
    EXPECT_EQ(i->units->isUnitActive(unit), active) << unit;
    EXPECT_EQ(i->units->isUnitUnlocked(unit), unlocked) << unit;
  }

  db()["gameSettings"]["broControl"].SetField("borrowRatio", 25);
  for (const auto& [most, room] : {std::pair{1002, 250}, {1006, 252}}) {
    info().SetField("maxPopulation", most);
    EXPECT_EQ(i->units->getMaxBorrowPopulation(), room);
  }
  db()["units"].SetField("broArmy",
                         XSONObject::obj({{"own", 100}, {"unitType", "cavalry"}, {"unitPhase", 1}}));
  EXPECT_EQ(i->units->getMaxBorrowPopulation(), 52);

  // What no longer fits leaves when the game starts.
  for (const auto& [borrowed, left] : {std::pair{126, 126}, {127, 126}, {-1, 0}}) {
    db()["units"]["broArmy"].SetField("own", borrowed);
    i->brotherhood->checkBroArmy();
    EXPECT_EQ(db()["units"]["broArmy"]["own"].n(), left);
  }
}

TEST_F(Armies, ASecondBarrackDoesNotLowerTheirPhase) {
  own("lightInfantry", 2, 10);
  const auto before = db()["units"]["lightInfantry"].ToString();
  EXPECT_FALSE(i->units->unlockUnit("Archer"));
  EXPECT_EQ(db()["units"]["lightInfantry"].ToString(), before);
  EXPECT_TRUE(i->units->unlockUnit("Longbowman"));
}

TEST_F(Armies, ARandomUnitTypeIsAnUnlockedOne) {
  for (UnitType type : unitTypes) own(std::string(nameOf(type)).c_str(), 0, 0);
  EXPECT_EQ(i->units->getRandomUnlockedUnitType(), UnitType::heavyInfantry);
  own("cavalry", 1, 0);
  own("navy", 3, 0);
  std::set<UnitType> drawn;
  for (int k = 0; k < 60; ++k) drawn.insert(i->units->getRandomUnlockedUnitType());
  EXPECT_EQ(drawn, (std::set{UnitType::cavalry, UnitType::navy}));
}

TEST_F(Armies, MilitaryPowerCountsWhatFitsIntoTheCamp) {
  for (UnitType type : unitTypes) own(std::string(nameOf(type)).c_str(), 0, 0);
  EXPECT_EQ(i->units->calcMilitaryPower(), 0);
  own("lightInfantry", 1, 0);
  own("cavalry", 1, 0);  // one unit of each type takes room for 3
  db()["units"]["lightInfantry"].SetField("price", 10);
  db()["units"]["cavalry"].SetField("price", 5);
  db()["units"]["heavyInfantry"].SetField("price", 0);
  for (const auto& [most, squads] : {std::pair{1, 0}, {9, 3}, {10, 3}, {11, 4}}) {
    info().SetField("maxPopulation", most);
    EXPECT_EQ(i->units->calcMilitaryPower(), squads * 15) << most;
  }
}

TEST_F(Armies, ForTheWorldMapTakeRoomInTheCityToo) {
  i->training.make<Training>();
  info().SetField("maxPopulation", 100);
  info()["rts"].SetField("maxPopulation", 10);
  Training::Amounts amounts{};
  amounts[UnitType::heavyInfantry] = 10;
  const auto city = info()["currentPopulation"].n();
  EXPECT_TRUE(i->training->rtsTrain(amounts));
  EXPECT_EQ(info()["currentPopulation"].n(), city + 10);
  EXPECT_EQ(info()["rts"]["currentPopulation"].n(), 0);
  EXPECT_EQ(info()["rts"]["units"]["heavyInfantry"]["own"].n(), 10);
  EXPECT_EQ(db()["units"]["heavyInfantry"]["own"].n(), 0);
  amounts[UnitType::heavyInfantry] = 11;
  EXPECT_FALSE(i->training->rtsTrain(amounts));
}

}  // namespace
}  // namespace game
