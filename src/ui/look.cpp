#include "ui/look.h"

#include "engine/clock.h"
#include "engine/image.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "game/hubs.h"

namespace game {

bool isLookOn(std::string_view setting) { return engine::settings().number(setting) != 0; }

std::string_view loadingScene() { return isLookOn("isThemeAOK") ? "LoadingWhite" : "Loading"; }

namespace {

// Shows its object only in this variant of the game's look (see `isLookOn`).
class OnlyInLook : public engine::Component {
 public:
  SCENE(std::string, look);
  void created() override { show(isLookOn(look)); }
};
COMPONENT(OnlyInLook);

// Adapts the HUD to the other theme (isThemeAOK), once. Belongs on an object that is hidden until the game
// runs, so that all gauges exist by then.
class ThemeMgmt : public engine::Component {
 public:
  SCENE(List<Object>, bars);
  SCENE(Object, figure, positionedPanel);

  void lateFrame() override {
    if (std::exchange(isConfigured_, true) || !isLookOn("isThemeAOK")) return;
    for (const auto& bar : bars) {
      auto filled = bar->find("process");
      if (!filled) filled = bar->find("filled");
      if (bar->isVisible()) (filled ? filled : bar)->get<Image>()->setTint({0, 0.71f, 1, 1});
    }
    figure->hide();
    positionedPanel->setPlace({0, 260});
  }

 private:
  bool isConfigured_ = false;
};
COMPONENT(ThemeMgmt);

// Shows the frames per second, averaged over half a second.
class CtlFPS : public engine::Component {
 public:
  SCENE(float, fpsUpdateInterval) = 0.5;
  void eachFrame() override;

 private:
  double accum_ = 0, fpsTimeleft_ = fpsUpdateInterval;
  int frames_ = 0;
};
COMPONENT(CtlFPS);

void CtlFPS::eachFrame() {
  const double passed = engine::gameClock().realFrameTime();
  if (passed <= 0) return;
  fpsTimeleft_ -= passed;
  accum_ += engine::gameClock().scale() / passed;
  ++frames_;
  if (fpsTimeleft_ > 0) return;
  char rate[32];
  std::snprintf(rate, sizeof rate, "FPS %.2f", accum_ / frames_);
  get<Text>()->setText(rate);
  fpsTimeleft_ = fpsUpdateInterval;
  accum_ = 0;
  frames_ = 0;
}

}  // namespace
}  // namespace game
