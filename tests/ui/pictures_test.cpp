#include "ui/pictures.h"

#include <gtest/gtest.h>

#include "engine/sprites.h"
#include "tests/ui/hub.h"

namespace game {
namespace {

TEST(PictureNames, AreFoundWithoutTheirAccentsOrAreNone) {
  HubStage stage;
  EXPECT_EQ(getSprite("gem"), "gem");
  EXPECT_EQ(getSprite("gém"), "gem");
  EXPECT_EQ(getSprite("Gem"), "none");
  EXPECT_EQ(getSprite(""), "none");
  EXPECT_TRUE(engine::sprite(getSprite("../gem")).empty());
}

}  // namespace
}  // namespace game
