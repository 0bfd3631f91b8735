#include "tests/stage/stage.h"

#include <gtest/gtest.h>

#include "engine/text.h"
#include "tests/stage/written.h"

using namespace engine;

TEST(Stage, FindsTheVisibleObjectOfAName) {
  WrittenStage stage(
      "<layer><panel name='closed' hidden='true'><text name='a' text='hidden'/></panel>"
      "<panel><panel><text name='a' text='shown'/></panel></panel></layer>");
  EXPECT_EQ(stage.text("a"), "shown");
  stage.find("closed")->show();
  const auto fail = std::exchange(Stage::fail, nullptr);
  EXPECT_THROW(stage.find("a"), std::runtime_error);
  Stage::fail = fail;
}

TEST(Stage, MovesAListToTheRowThatItTaps) {
  std::string rows;
  for (int k = 0; k < 30; ++k) rows += "<button width='100' height='50' click='hide(sign)'/>";
  WrittenStage stage("<layer><scroll width='100' height='120'><column name='rows' width='100%'>" + rows +
                     "</column></scroll><text name='sign' text='!' x='200'/></layer>");
  stage.tapRow("rows", 17);
  EXPECT_FALSE(stage.find("sign")->isOn());
}
