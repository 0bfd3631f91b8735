#include "engine/scene.h"
#include "engine/camera.h"
#include "server/world/new_player.h"
#include "tests/play/played.h"

namespace game {
namespace {

class CityStands : public Played {};

TEST_F(CityStands, ANewGuestHasFourBuildings) {
  playAsGuest();
  stage->step(5);
  EXPECT_EQ(engine::scene().find("buildingUIRoot")->children().size(), 4u);
  stage->save("/tmp/city/guest.png");
}

TEST_F(CityStands, Big) {
  playAsGuest();
  for (auto [palace, barrack] : {std::pair{5, 10}, {10, 22}}) {
    auto b = db()["buildings"];
    for (const auto& key : b.keys()) if (std::isdigit(key[0])) b.RemoveField(key); else b.SetField(key, 0);
    server::buildCity(db(), db(), palace, barrack);
    stage->step(30);
    stage->save("/tmp/city/p" + std::to_string(palace) + ".png");
    auto cam = engine::scene().find("buildingCamera")->get<engine::Camera>();
    cam->setHalfHeight(533);
    stage->save("/tmp/city/p" + std::to_string(palace) + "all.png");
    cam->setHalfHeight(320);
  }
}

}  // namespace
}  // namespace game
