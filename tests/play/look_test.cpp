#include "ui/look.h"

#include "engine/image.h"
#include "tests/play/played.h"
#include "ui/pictures.h"

namespace game {
namespace {

// What developers can switch on in the settings of their machine.
TEST_F(Played, DeveloperSettingsChangeTheLook) {
  const engine::Colour blue{0, 0.71f, 1, 1};
  const auto bar = [&] { return stage->find("money")->find("process")->get<Image>()->tint(); };
  playAs("settler");
  stage->step(5);
  EXPECT_NE(bar(), blue);
  EXPECT_FALSE(stage->find("privacyBtn")->isVisible());
  EXPECT_EQ(getSprite("coins"), "none");

  for (const char* look : {"isThemeAOK", "isGreenBG", "showFPS"}) engine::settings().set(look, 1);
  playAs("settler");
  stage->step(40);
  picture("looks");
  EXPECT_EQ(bar(), blue);
  EXPECT_TRUE(stage->find("privacyBtn")->isVisible());
  EXPECT_EQ(getSprite("coins"), "money");
  EXPECT_EQ(getSprite("nobody knows it"), "gift");
  EXPECT_EQ(loadingScene(), "LoadingWhite");
}

}  // namespace
}  // namespace game
