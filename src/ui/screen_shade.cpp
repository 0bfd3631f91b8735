#include "game/hubs.h"
#include "ui/popups.h"

namespace game {

// On the layer of the screens: the one shade between an open screen and the game, which also catches what is
// pressed beside the screen.
class ScreenShade : public GameComponent {
 public:
  SCENE(Object, screenShade);
  void lateFrame() override { screenShade->show(u->popups->isOpen()); }
};
COMPONENT(ScreenShade);

}  // namespace game
