#include "ui/pictures.h"

#include <gtest/gtest.h>

#include "data/name_lists.h"
#include "engine/files.h"
#include "engine/sprites.h"
#include "tests/folder.h"
#include "tests/ui/hub.h"
#include "ui/qualities.h"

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

TEST(Qualities, HaveAColourOfTheirOwn) {
  engine::setAssetFolder(projectFolder() / "assets");
  for (const auto& quality : qualities) {
    EXPECT_EQ(getQualityColor(quality) == engine::Colour{}, quality == "White") << quality;
    EXPECT_TRUE(getQualityText(quality, "Sword").ends_with(">Sword</color>")) << quality;
  }
  EXPECT_EQ(getQualityText("Green", "Sword"), "<color=#2ebf00>Sword</color>");
  EXPECT_EQ(getQualityColor("green"), engine::Colour{});
  EXPECT_EQ(getQualityText("", "Sword"), "");
}

}  // namespace
}  // namespace game
