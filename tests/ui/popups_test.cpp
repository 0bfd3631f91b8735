#include "ui/popups.h"

#include <gtest/gtest.h>

#include "tests/ui/hub.h"

namespace game {
namespace {

TEST(PopupsTest, OneScreenOrOneBarIsOpen) {
  HubStage stage(R"(<layer><panel name="one" hidden="true"/><panel name="two" hidden="true"/>
                    <panel name="buildingPopupButtons" hidden="true"/></layer>)");
  auto& popups = stage.u->popups.make<Popups>();
  const auto open = [&] {
    std::string names;
    for (const char* name : {"one", "two", "buildingPopupButtons"})
      if (stage.find(name)->isVisible()) names += name;
    return names;
  };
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
  EXPECT_TRUE(popups.isFree());
}

}  // namespace
}  // namespace game
