#include "engine/image.h"
#include "game/hubs.h"
#include "ui/sound.h"

namespace game {
namespace {

// Switches all sound off and on.
class BtnMute : public GameComponent {
 public:
  SCENE(Image, icon);

  void shown() override { showState(); }
  void pressed(Pointer) override {
    u->sound->switchMute();
    showState();
  }

 private:
  void showState() { icon->setSprite(u->sound->isMuted() ? "musicOn" : "musicOff"); }
};
COMPONENT(BtnMute);

}  // namespace
}  // namespace game
