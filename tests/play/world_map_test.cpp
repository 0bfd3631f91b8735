#include "engine/camera.h"
#include "engine/input_field.h"
#include "engine/scene.h"
#include "net/rtsx.h"
#include "tests/play/played.h"
#include "ui/view.h"
#include "ui/wait.h"
#include "worldmap/battlefields.h"
#include "worldmap/marches.h"

namespace game {
namespace {

class OnTheMap : public Played {
 protected:
  // The first battlefield of the world, which the player has joined.
  std::string joinedField() {
    i()->battlefields->getRTSInitData();
    until([&] { return i()->battlefields->hasList(); });
    for (const auto& [unused, field] : i()->battlefields->list())
      if (i()->battlefields->isJoined(field["uaid"].str())) return field["uaid"].str();
    return "";
  }
  void enter() {
    until([&] { return i()->rtsX->isConnected; });
    i()->battlefields->enter(joinedField());
    until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
    stage->step(3);
  }
  void look(const char* name) {
    stage->step(10);
    picture(name);
  }
};

TEST_F(OnTheMap, LooksNearAndFar) {
  playAs("emperor");
  enter();
  EXPECT_EQ(stage->find("cityList")->children().size(), 14u);  // thirteen, and the light on the chosen one
  look("map-middle");
  const auto eye = stage->find("mapCamera")->get<engine::Camera>();
  eye->setHalfHeight(1000);
  look("map-far");
  eye->setHalfHeight(500);
  stage->tapAt({480, 420});
  EXPECT_EQ(i()->battlefields->chosen.place, "c06");
  look("map-near");
  stage->tapAt({600, 100});
  EXPECT_EQ(i()->battlefields->chosen.place, "");
}

// Whatever he wishes while one gives way to the other, one of them is there in the end, and whole.
TEST_F(OnTheMap, TheLastWishCounts) {
  playAs("emperor");
  enter();
  const auto shown = [&] {
    std::string layers;
    for (const char* layer : {"RTSBG", "RTSMiddle", "RTSUI", "BackUICanvas", "BuildingUICanvas", "hud"})
      layers += stage->find(layer)->isVisible() ? "1" : "0";
    return layers;
  };
  const auto settle = [&] {
    stage->step(20);
    return shown();
  };
  EXPECT_EQ(shown(), "111000");
  stage->tap("BtnQuit");
  u()->view->leave();
  stage->step(3);
  i()->battlefields->enter(i()->battlefields->activeUAID());
  EXPECT_EQ(settle(), "111000");
  u()->view->leave();
  stage->step(2);
  i()->battlefields->enter(i()->battlefields->activeUAID());
  u()->view->leave();
  EXPECT_EQ(settle(), "000111");
}

// The server forgets who looks at which battlefield when the line drops.
TEST_F(OnTheMap, NewsComeAgainAfterTheLineHasDropped) {
  playAs("emperor");
  enter();
  const auto version = [&] { return i()->battlefields->active()["player"]["privateVersion"].n(); };
  i()->rtsX->closeConnection();
  until([&] { return i()->rtsX->isConnected; });
  const auto before = version();
  pass(61);  // what his places yield in a minute
  until([&] { return version() > before; });
}

}  // namespace
}  // namespace game
