#include "data/lng_manager.h"
#include "engine/component.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/image.h"
#include "engine/routine.h"
#include "engine/scene.h"
#include "engine/text.h"

namespace game {
namespace {

// The first thing a player sees: the title picture, while the game behind it is made ready.
class CtlLoading : public engine::Component {
 public:
  SCENE(engine::Image, loadingProgbar);
  SCENE(bool, allowLoad) = true;

  void created() override;
  void shown() override {
    if (allowLoad) start(loadGameScene());
  }

 private:
  engine::Routine loadGameScene();
};
COMPONENT(CtlLoading);

// Loads the texts itself, as the game's own LngManager does not exist yet.
void CtlLoading::created() {
  const auto texts = std::make_shared<LngManager>(engine::files());
  texts->init(clientLanguage(engine::device().language()));
  engine::setTextLanguage(texts->fontLanguage());
  engine::setTextSource([texts](std::string_view key) { return texts->getLocalizedText(key); });
}

engine::Routine CtlLoading::loadGameScene() {
  constexpr double readyToBegin = 0.9;
  auto load = engine::loadScene("Game");
  while (!load.done()) {
    loadingProgbar->setFill(load.progress());
    if (load.progress() >= readyToBegin) load.allowSwitch();
    co_await engine::nextFrame();
  }
}

}  // namespace
}  // namespace game
