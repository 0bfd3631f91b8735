#include "engine/image.h"
#include "engine/text.h"
#include "game/hubs.h"

namespace game {

// One of the main buttons over the city: a picture with its title below. It opens a screen.
class MainButton : public GameComponent {
 public:
  SCENE(std::string, picture, titleKey, screen);
  SCENE(Image, icon);
  SCENE(Text, title);
  ACTIONS(openScreen);

  void created() override {
    icon->setSprite(picture);
    title->setTextKey(titleKey);
  }
  void openScreen() { u->open(screen); }
};
COMPONENT(MainButton);

}  // namespace game
