#include "engine/camera.h"
#include "game/hubs.h"
#include "ui/popups.h"

namespace game {
namespace {

// On a layer with the city or a map: while a screen lies over it, it is drawn only once.
class BehindScreens : public GameComponent {
 public:
  void lateFrame() override { get<engine::Layer>()->setStill(u->popups->isOpen()); }
};
COMPONENT(BehindScreens);

}  // namespace
}  // namespace game
