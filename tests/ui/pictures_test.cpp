#include "ui/pictures.h"

#include <gtest/gtest.h>

#include "data/name_lists.h"
#include "engine/files.h"
#include "engine/image.h"
#include "engine/scene.h"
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

// The picture is full after 34 steps, faded out after 34 more, and empty with the next.
TEST(FillPulse, FillsAndFades) {
  HubStage stage("<layer name='l'><image name='it' sprite='gem' component='ImageVeticalAnim'/></layer>");
  const auto image = engine::scene().find("it")->get<Image>();
  const auto pulse = engine::scene().find("it");
  const auto steps = [&](int count) {
    for (const auto& component : pulse->components())
      for (int k = 0; k < count && component->gets(engine::Call::fixedStep); ++k) component->fixedStep();
  };
  image->setFill(0);
  steps(34);
  EXPECT_EQ(image->fill(), 1);
  EXPECT_EQ(image->tint().a, 1);
  steps(34);
  EXPECT_NEAR(image->tint().a, 0, 0.001);
  steps(1);
  EXPECT_EQ(image->fill(), 0);
  EXPECT_EQ(image->tint().a, 1);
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
