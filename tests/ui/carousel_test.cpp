#include "ui/carousel.h"

#include "engine/scroll.h"
#include "tests/ui/hub.h"

namespace game {
namespace {

TEST(CarouselTest, GoesDownAndBackAndNeverBeyondWhatShows) {
  HubStage stage(R"(<layer><scroll name="view" component="Carousel" width="200" height="50">
      <column name="list" width="100%" spacing="0"><panel height="50"/><panel height="50"/><panel height="50"/><panel height="50"/>
        <panel height="50"/></column></scroll></layer>)");
  const auto view = stage.find("view")->get<Scroll>();
  const auto next = [&] {
    stage.step(30 * 5 + 1);  // the carousel waits for five seconds
    float before = view->scrollY();
    for (int k = 0; k < 60; ++k) {
      stage.step();
      if (std::exchange(before, view->scrollY()) == before) break;
    }
    return before;
  };
  for (const float place : {0.75f, 0.5f, 0.25f, 0.0f, 0.25f}) EXPECT_NEAR(next(), place, 0.001f);

  const auto pieces = stage.find("list")->children();
  for (size_t k = 2; k < pieces.size(); ++k) pieces[k]->hide();
  EXPECT_NEAR(next(), 1, 0.001f);
  EXPECT_NEAR(next(), 0, 0.001f);
  pieces[1]->hide();
  EXPECT_EQ(next(), 1);
}

}  // namespace
}  // namespace game
