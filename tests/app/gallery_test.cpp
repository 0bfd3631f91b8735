#include <gtest/gtest.h>

#include "engine/camera.h"
#include "engine/files.h"
#include "engine/scroll.h"
#include "engine/text.h"
#include "tests/folder.h"
#include "tests/stage/stage.h"

TEST(Gallery, EveryPageOpens) {
  engine::setAssetFolder(projectFolder() / "assets");
  engine::Stage stage("Gallery");
  stage.step(8);
  stage.picture("controls");
  for (const char* page :
       {"texts", "pictures", "buildings", "rows", "widgets", "frames", "effects", "city"}) {
    stage.find("gallery")->call("open", page);
    stage.step(page == std::string("effects") ? 20 : 2);
    stage.picture(page);
  }
}

// A tile that rests or is locked can't be entered, but the button that ends its rest works.
TEST(Gallery, OnlyOpenTilesCanBeEntered) {
  engine::setAssetFolder(projectFolder() / "assets");
  engine::Stage stage("Gallery");
  stage.find("gallery")->call("open", "widgets");
  stage.find("widgets")->get<engine::Scroll>()->setScrollY(0);
  stage.step(8);
  const auto eye = stage.find("eye")->get<engine::Camera>();
  const auto said = stage.find("said")->get<engine::Text>();
  const auto press = [&](const char* name) {
    said->setText("");
    const auto at = eye->toScreen(stage.find(name)->position());
    stage.tapAt({at.x, at.y});
    return said->text();
  };
  stage.picture("widgets_below");
  EXPECT_EQ(press("campaign"), "You pressed campaign.");
  EXPECT_EQ(press("expedition"), "");
  EXPECT_EQ(press("expedition/reset"), "You pressed reset.");
  EXPECT_EQ(press("worldWar"), "");
  EXPECT_EQ(press("fullChest"), "You pressed chest.");
}

TEST(Gallery, WeaponsStrikeThere) {
  engine::setAssetFolder(projectFolder() / "assets");
  engine::Stage stage("Gallery");
  stage.find("gallery")->call("open", "effects");
  stage.step(2);
  stage.tap("nuke");
  const auto strikeCount = [&] { return stage.find("strikes")->children().size(); };
  EXPECT_EQ(strikeCount(), 1u);
  stage.step(110);
  stage.picture("strike");
  stage.step(800);
  EXPECT_EQ(strikeCount(), 0u);
}
