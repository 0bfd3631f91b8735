#include "engine/camera.h"
#include "game/hubs.h"
#include "ui/popups.h"

namespace game {
namespace {

// For the layer of the screens: keeps a shade right behind the topmost open screen. It covers all that lies
// behind, and catches taps beside the screen.
class ScreenShade : public GameComponent {
 public:
  SCENE(Object, screenShade);

  void lateFrame() override {
    const auto top = u->popups->top();
    const bool isHere = top && top->parent() == Ref(object());
    screenShade->show(isHere);
    if (isHere) screenShade->setOrder(top->order() - (screenShade->order() < top->order() ? 1 : 0));
  }
};
COMPONENT(ScreenShade);

// For the shade: a tap on the gem gauge behind it still opens the shop, unless a window covers the gauge.
class GemsBehind : public GameComponent {
 public:
  SCENE(Object, UINormal);

  void clicked(Pointer pointer) override {
    const auto gauge = UINormal->find("gem");
    const auto [middle, size] = *engine::placeOnScreen(*gauge);
    const Vec2 way = Vec2{pointer.at.x, pointer.at.y} - middle;
    if (std::abs(way.x) < size.x / 2 && std::abs(way.y) < size.y / 2 &&
        engine::pointInReach(*gauge, object()) == middle)
      gauge->fire("click");
  }
};
COMPONENT(GemsBehind);

}  // namespace
}  // namespace game
