#include <gtest/gtest.h>

#include "engine/files.h"
#include "tests/folder.h"
#include "tests/stage/stage.h"

TEST(Gallery, EveryPageOpens) {
  engine::setAssetFolder(projectFolder() / "assets");
  engine::Stage stage("Gallery");
  stage.step(8);
  const char* folder = std::getenv("PICTURES");
  const auto save = [&](const std::string& page) {
    if (folder) stage.save(std::string(folder) + "/" + page + ".png");
  };
  save("controls");
  for (const char* page : {"texts", "pictures", "buildings", "rows", "widgets", "frames", "effects", "city"}) {
    stage.find("gallery")->call("open", page);
    stage.step(page == std::string("effects") ? 20 : 2);
    save(page);
  }
}
