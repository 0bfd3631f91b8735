#include "ui/popups.h"

#include <gtest/gtest.h>

#include "tests/ui/hub.h"

namespace game {
namespace {

struct PopupsTest : testing::Test {
  // The names of all that is on show, from behind to the front.
  std::string open() {
    std::string names;
    for (const auto& object : stage.find("layer")->children())
      if (object->isVisible()) names += (names.empty() ? "" : " ") + object->name();
    return names;
  }
  HubStage stage{R"(<layer name="layer"><panel name="two" hidden="true"/><panel name="one" hidden="true"/>
                    <panel name="buildingPopupButtons" hidden="true"/></layer>)"};
  Popups& popups = stage.u->popups.make<Popups>();
};

TEST_F(PopupsTest, OneScreenOrOneBarIsOpen) {
  popups.openButtons("a building with a long number");
  EXPECT_EQ(open(), "buildingPopupButtons");
  popups.open("one", popups.building());
  EXPECT_EQ(open(), "one");
  EXPECT_EQ(popups.building(), "a building with a long number");
  popups.open("two");
  EXPECT_EQ(popups.building(), "");
  EXPECT_THROW(popups.open("three"), std::invalid_argument);
  EXPECT_EQ(open(), "two");

  stage.find("two")->hide();
  popups.frame();
  EXPECT_EQ(open(), "two");
  popups.close();
  popups.frame();
  EXPECT_EQ(open(), "");
  EXPECT_TRUE(popups.isNothingOpen());
}

TEST_F(PopupsTest, PanelsLieOverTheScreen) {
  popups.open("one", "a building");
  popups.openOver("two");
  EXPECT_EQ(open(), "one two");
  popups.close("three");
  popups.close();
  EXPECT_EQ(open(), "one");
  EXPECT_EQ(popups.building(), "a building");

  popups.openOver("two");
  popups.close("one");
  EXPECT_EQ(open(), "");
  popups.close("two");  // the answer of a server closes a panel that the player has closed already
  EXPECT_EQ(open(), "");
}

TEST_F(PopupsTest, AQuestionEndsWithWhatLiesBelowIt) {
  int left = 0;
  const auto leave = [&] { ++left; };
  popups.open("one");
  popups.openOver("two");
  popups.ask("Leave the brotherhood?", stage.u, leave);
  popups.close("two");
  EXPECT_EQ(popups.question(), "");
  popups.answer(true);
  EXPECT_EQ(left, 0);

  popups.ask("Leave the brotherhood?", stage.u, leave);
  popups.openOver("two");
  popups.close("two");
  popups.answer(false);
  popups.answer(true);
  EXPECT_EQ(left, 0);
  popups.ask("Leave the brotherhood?", stage.u, leave);
  popups.answer(true);
  EXPECT_EQ(left, 1);
  EXPECT_EQ(popups.question(), "");
}

// The row that asks is removed while the question is open.
TEST_F(PopupsTest, AQuestionEndsWithWhoAsks) {
  struct Row : engine::Receiver {};
  std::optional<Row> row(std::in_place);
  int answers = 0;
  popups.ask("Shall this army turn back?", &*row, [&] { ++answers; });
  EXPECT_EQ(popups.question(), "Shall this army turn back?");
  row.reset();
  EXPECT_EQ(popups.question(), "");
  popups.answer(true);
  EXPECT_EQ(answers, 0);
}

TEST_F(PopupsTest, EachMessageWaitsForItsOK) {
  popups.popInfo("first");
  popups.popInfo("second");
  EXPECT_EQ(popups.info(), "first");
  popups.closeInfo();
  EXPECT_EQ(popups.info(), "second");
  popups.closeInfo();
  EXPECT_EQ(popups.info(), "");
}

}  // namespace
}  // namespace game
