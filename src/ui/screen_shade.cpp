#include "game/hubs.h"
#include "ui/popups.h"

namespace game {
namespace {

// On the layer of the screens: the one shade between the topmost open one and all that lies behind it, which
// also catches what is pressed beside it.
class ScreenShade : public GameComponent {
 public:
  SCENE(Object, screenShade, gemGaugeDoor, UINormal);

  void lateFrame() override {
    const auto top = u->popups->top();
    const bool isHere = top && top->parent() == Ref(object());
    screenShade->show(isHere);
    gemGaugeDoor->show(UINormal->isVisible());  // not over the map
    if (isHere) screenShade->setOrder(top->order() - (screenShade->order() < top->order() ? 1 : 0));
  }
};
COMPONENT(ScreenShade);

}  // namespace
}  // namespace game
