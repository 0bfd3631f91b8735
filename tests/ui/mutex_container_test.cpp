#include "ui/mutex_container.h"

#include "tests/ui/hub.h"

namespace game {
namespace {

TEST(MutexContainerTest, ShowsOneChildOrNone) {
  HubStage stage(
      R"(<layer><panel name="stack" component="MutexContainer"><panel name="one"/><panel name="two"/>
                    <panel name="three" hidden="true"/></panel></layer>)");
  const auto stack = stage.find("stack")->get<MutexContainer>();
  const auto shown = [&] {
    std::string names;
    for (const auto& child : stack->object().children())
      if (child->isVisible()) names += child->name();
    return names;
  };
  stack->setActiveChild("three");
  EXPECT_EQ(shown(), "three");
  stage.find("one")->show();
  stage.step();
  EXPECT_EQ(shown(), "three");
  stack->removeActiveChild();
  EXPECT_EQ(shown(), "");
}

}  // namespace
}  // namespace game
