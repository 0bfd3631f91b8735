#include "city/ctl_back_layer.h"
#include "engine/camera.h"
#include "engine/footprint.h"

namespace game {
namespace {

// Marks a free place for the next building: in view if there is one, and as near as possible to a point just
// below the middle of the view.
class FreeGround : public GameComponent {
 public:
  SCENE(Object, buildingUIRoot);
  SCENE(CtlBackLayer, background);

  void shown() override { eachFrame(); }
  void eachFrame() override {
    const Vec3 at = object().position();
    if (!hasRoom(at) || !background->isInView(at)) look();
  }

 private:
  void look();
  bool hasRoom(Vec3 place) const;
};
COMPONENT(FreeGround);

void FreeGround::look() {
  constexpr float step = 40;
  const Vec2 land = background->land();
  const Vec3 middle = background->groundCamera->object().position() - Vec3{0, 60, 0};
  std::vector<Vec3> places;
  for (float y = -land.y; y <= land.y; y += step)
    for (float x = -land.x; x <= land.x; x += step)
      if (hasRoom({x, y, 0})) places.push_back({x, y, 0});
  const auto nearest = std::ranges::min_element(places, {}, [&](Vec3 place) {
    return std::pair(!background->isInView(place), (place - middle).length());
  });
  if (nearest != places.end()) object().setPosition(*nearest);
}

bool FreeGround::hasRoom(Vec3 place) const {
  constexpr Vec2 own{90, 60};  // half the footprint of a building, with a margin
  return std::ranges::none_of(buildingUIRoot->children(), [&](const Ref<Object>& building) {
    const Vec2 half = building->get<engine::Footprint>()->half() + own;
    const Vec3 apart = building->position() - place;
    return std::abs(apart.x) < half.x && std::abs(apart.y) < half.y;
  });
}

}  // namespace
}  // namespace game
