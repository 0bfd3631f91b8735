#include "engine/inside/seen.h"

#include <SDL_image.h>
#include <gtest/gtest.h>

#include "engine/camera.h"
#include "tests/stage/written.h"

using namespace engine;

namespace {

// Whether each of these points of the screen shows the light picture, according to a saved PNG.
std::vector<bool> lightAt(Stage& stage, const std::vector<Vec2>& points) {
  const Folder folder;
  std::filesystem::create_directories(folder.path);
  const auto path = (folder.path / "shot.png").string();
  stage.save(path);
  SDL_Surface* read = IMG_Load(path.c_str());
  SDL_Surface* shot = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_ARGB8888, 0);
  std::vector<bool> light;
  for (const Vec2 at : points) {
    const auto* row = static_cast<uint8_t*>(shot->pixels) + (639 - int(at.y)) * shot->pitch;
    light.push_back(row[int(at.x) * 4] > 200);
  }
  SDL_FreeSurface(read);
  SDL_FreeSurface(shot);
  return light;
}

}  // namespace

TEST(Seen, IsClippedByAllItsParentsAndByNothingElse) {
  const std::string image = "<image sprite='light' width='300' height='300'/></panel>";
  WrittenStage stage("<layer><panel x='-300' width='100' height='100' clip='true'>" + image +
                         "<panel x='300' width='100' height='100' clip='true'>" + image +
                         "<panel width='100' height='100' clip='true'><panel width='200' height='20' "
                         "clip='true'>" +
                         image + "</panel></layer>",
                     {{"sprites.xml", "<sprites><sprite name='light' back='#ffffff'/></sprites>"}});
  EXPECT_EQ(
      lightAt(stage, {{180, 320}, {180, 380}, {780, 320}, {780, 380}, {480, 320}, {480, 340}, {540, 320}}),
      (std::vector<bool>{true, false, true, false, true, false, false}));
}

TEST(Seen, ATrailMovesWithItsParent) {
  WrittenStage stage(R"(<layer><panel name="bar" width="100" height="40">
      <trail name="light" colour="#ffffff" thickness="20" life="60"/></panel></layer>)");
  stage.step();
  stage.find("light")->setLocal({50, 0, 0});
  stage.step();
  stage.find("bar")->setLocal({0, 200, 0});
  stage.step();
  EXPECT_EQ(lightAt(stage, {{505, 520}, {505, 320}, {530, 420}}), (std::vector<bool>{true, false, false}));
}
