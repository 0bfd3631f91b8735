#include "rules/training.h"

#include "data/numbers.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/slider.h"
#include "rules/buff_manager.h"
#include "rules/cities.h"
#include "rules/units.h"
#include "tests/play/played.h"
#include "texts/unit_texts.h"

namespace game {
namespace {

class TrainingTest : public Played {
 protected:
  void openBarrack() {
    stage->step(10);
    stage->tap("Barrack");
    stage->tap("buttonTrain");
    stage->step(15);
  }
  int64_t owned() { return i()->units->getUnitOwnedByType(UnitType::heavyInfantry); }
};

TEST_F(TrainingTest, UnitsAreTrainedByHandAndAreThereTheNextTime) {
  playAsGuest();
  openBarrack();
  const auto has = [&](const char* store) { return db()["playerInfo"][store]["curPoints"].n(); };
  const auto money = has("money"), sand = has("timeSand");

  // Slider and number follow each other, and the totals follow both.
  stage->drag("trainUI/rows/heavyInfantryUI/count/slider", 300, 0);
  EXPECT_EQ(stage->text("trainUI/rows/heavyInfantryUI/count/number"), "100");
  stage->type("trainUI/rows/heavyInfantryUI/count/number", "12");
  stage->step();
  EXPECT_EQ(stage->text("trainUI/money/amount"),
            getNumberText(12 * i()->units->getCurrentUnitPriceByType(UnitType::heavyInfantry)));
  EXPECT_EQ(stage->text("trainUI/population/amount"), "12/100");
  picture("training");
  stage->tap("BtnDoTrain");
  stage->step(5);
  EXPECT_EQ(owned(), 12);
  EXPECT_LT(has("money"), money);
  EXPECT_LT(has("timeSand"), sand);

  // The last choice is forgotten, and a number that is too large becomes the largest that fits.
  openBarrack();
  EXPECT_EQ(stage->text("trainUI/rows/heavyInfantryUI/count/number"), "0");
  for (const auto& [typed, taken] : {std::pair{"9999", "88"}, {"99999999999999999999", "88"}}) {
    stage->type("trainUI/rows/heavyInfantryUI/count/number", typed);
    EXPECT_EQ(stage->text("trainUI/rows/heavyInfantryUI/count/number"), taken) << typed;
  }
  stage->tap("barrackTrainUI/BtnClose");

  until([&] { return onServer()["units"]["heavyInfantry"]["own"].n() == 12; });
  startGame();
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  untilPlaying();
  EXPECT_EQ(owned(), 12);
}

TEST_F(TrainingTest, AFullCampIsExplained) {
  playAsGuest();
  openBarrack();
  EXPECT_FALSE(stage->find("trainUI/why")->isVisible());
  sidesMayDiffer = true;
  const struct {
    int beds, soldiers;
    const char* why;
  } camps[] = {{0, 0, "Build a camp first."}, {100, 100, "The camp is full."}};
  for (const auto& [beds, soldiers, why] : camps) {
    db()["playerInfo"]["maxPopulation"].SetNumber(beds);
    db()["playerInfo"]["currentPopulation"].SetNumber(soldiers);
    stage->step();
    EXPECT_EQ(stage->text("trainUI/why"), why);
    EXPECT_TRUE(stage->find("trainUI/rows/heavyInfantryUI/count/slider")->get<engine::Slider>()->usable());
    pictures("no bed of " + std::to_string(beds));
  }
}

TEST_F(TrainingTest, CostsFollowBonusesAndWhatThePlayerHas) {
  playAsGuest();
  const auto policy = [&](const char* name, int status, int percent) {
    auto one = db()["councils"]["current"]["policies"][name];  // an answer may have replaced the section
    one.SetField("status", status);
    one.SetField("funcNum", percent);
    i()->bm->refresh();
  };
  Training::Amounts ten{};
  ten[UnitType::heavyInfantry] = 10;
  const auto cost = [&] { return i()->training->getTrainCost(ten); };
  policy("policy2", 0, 0);
  policy("policy16", 0, 0);
  const auto full = cost().fullTimeSand;
  EXPECT_EQ(cost().timeSand, full);
  policy("policy2", 1, 10);
  EXPECT_EQ(cost().timeSand, rounded(float(full) * 0.9f));
  policy("policy16", 1, 50);  // only the better policy counts
  EXPECT_EQ(cost().timeSand, full / 2);
  openBarrack();
  stage->type("trainUI/rows/heavyInfantryUI/count/number", "10");
  stage->step();
  picture("training_cheaper");
  heartbeat();  // now, as a later answer would bring the council's own policies
  policy("policy16", 1, 100);
  EXPECT_EQ(cost().timeSand, 0);
  stage->step();
  EXPECT_EQ(stage->text("trainUI/timeSand/full"), getNumberText(full));
  EXPECT_EQ(stage->text("trainUI/timeSand/amount"), "0");
  EXPECT_EQ(stage->find("trainUI/timeSand/icon")->get<Image>()->sprite().name(), "frozenHourglass");

  // The money is enough for one training: a second press at once trains nobody.
  db()["playerInfo"]["money"]["curPoints"].SetNumber(cost().money);
  EXPECT_TRUE(i()->training->train(ten));
  EXPECT_FALSE(i()->training->train(ten));
  EXPECT_EQ(owned(), 10);

  // Without money and time sand nobody is trained.
  for (const char* resource : {"money", "timeSand"}) db()["playerInfo"][resource]["curPoints"].SetNumber(0);
  policy("policy16", 0, 0);
  stage->step();
  picture("training_too_dear");
  EXPECT_FALSE(i()->training->train(ten));
  EXPECT_EQ(owned(), 10);
  EXPECT_FALSE(cost().moneyCheck || cost().timeSandCheck);
  EXPECT_TRUE(cost().populationCheck);
}

TEST_F(TrainingTest, TheScreenHasRoomInEveryLanguage) {
  for (const char* player : {"settler", "emperor"}) {
    useMachine(player);
    playAs(player);
    for (const auto language : languages) {
      showLanguage(language);
      u()->open("barrackTrainUI");
      stage->step(15);
      stage->type("trainUI/rows/heavyInfantryUI/count/number", "999999999");
      stage->step();
      const auto what = "training_" + std::string(player) + "_" + std::string(language);
      picture(what);
      u()->close();
    }
  }
}

// The world's settings may change while the game runs.
TEST_F(TrainingTest, ThePageOfStrengthsDisappearsWithItsTab) {
  playAsGuest();
  sidesMayDiffer = true;
  db()["gameSettings"]["unitCounter"].SetField("enabled", true);
  openBarrack();
  stage->tap("counterTab");
  stage->step(2);
  picture("strengths");
  u()->close();
  db()["gameSettings"].RemoveField("unitCounter");
  openBarrack();
  EXPECT_TRUE(stage->find("trainPage")->isVisible());
}

TEST_F(TrainingTest, AnEmperorHasEveryUnitType) {
  playAs("emperor");
  openBarrack();
  stage->step(5);
  picture("training_all");
  for (UnitType type : unitTypes) EXPECT_TRUE(i()->units->isUnitTypeUnlocked(type)) << nameOf(type);
  EXPECT_EQ(u()->unitTexts->getUnitSpeedByTypePhase(UnitType::cavalry, 1), "70");
  EXPECT_EQ(u()->unitTexts->getUnitSpeedByTypePhase(UnitType::cavalry, 0), "--");
  EXPECT_EQ(u()->unitTexts->getUnitNameByTypePhase(UnitType::heavyInfantry, 7), "Swordsman");
  // The king's equipment makes units stronger, and so do the cities that the player's side holds.
  until([&] { return i()->cities->initCitiesDataReceieved(); });
  const auto words = [&](UnitType type, UnitAttribute attribute) {
    return engine::readColourTags(u()->unitTexts->getUnitAttribute(type, attribute)).text;
  };
  EXPECT_EQ(words(UnitType::cavalry, UnitAttribute::atk), "1,222+501");
  EXPECT_EQ(words(UnitType::cavalry, UnitAttribute::health), "3,045+396");
  stage->tap("unitsTab");
  stage->step(5);
  picture("training_units");
  sidesMayDiffer = true;
  db()["units"]["navy"].SetField("armor", 1200);
  EXPECT_EQ(u()->unitTexts->getUnitAttribute(UnitType::navy, UnitAttribute::armor), "1,200");
}

}  // namespace
}  // namespace game
