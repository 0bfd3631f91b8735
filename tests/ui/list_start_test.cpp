#include <gtest/gtest.h>

#include "engine/scroll.h"
#include "tests/ui/hub.h"

namespace game {
namespace {

TEST(ListStartTest, AListFillsItselfAndBeginsAtItsEnd) {
  HubStage stage(R"(<layer><scroll name="view" component="ScrollRectInit" width="200" height="50">
      <column name="list" component="CtlDynamicCreate" item="Line" width="100%" spacing="0"/></scroll></layer>)",
                 {{"templates/lines.xml",
                   R"(<templates><template name="Line"><panel height="20"/></template></templates>)"}});
  const auto view = stage.find("view")->get<Scroll>();
  stage.step(2);
  EXPECT_EQ(stage.find("list")->children().size(), 10u);
  EXPECT_EQ(view->scrollY(), 0);
  view->setScrollY(1);
  stage.step(2);
  EXPECT_EQ(view->scrollY(), 1);
}

}  // namespace
}  // namespace game
