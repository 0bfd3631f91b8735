#include "data/lng_manager.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "game/hubs.h"

namespace game {
namespace {

// A ribbon that greets the player in their language, once per start of the game: it comes out of the dust
// over the city, stays for a while and dissolves.
class AnimWelcome : public GameComponent {
 public:
  SCENE(Object, dust);
  SCENE(float, delay) = 0.6;  // seconds, each
  SCENE(float, fadeIn) = 0.5;
  SCENE(float, showTime) = 2;
  SCENE(float, fadeOut) = 0.7;

  void eachFrame() override;

 private:
  double time_ = 0;
};
COMPONENT(AnimWelcome);

void AnimWelcome::eachFrame() {
  if (i->phase != Phase::playing) return;
  time_ += engine::gameClock().frameTime();
  const double in = time_ - delay, out = in - fadeIn - showTime;
  if (in < 0) return;
  if (out >= fadeOut) return object().remove();
  dust->show();
  const auto image = get<Image>();
  image->setSprite("welcome" + std::string(i->lng->lngName()));
  const double come = std::min(1.0, in / fadeIn);
  object().setScale(float(0.4 + 0.6 * come));
  image->setDissolve(out > 0 ? 100 * out / fadeOut : 100 * (1 - come));
}

}  // namespace
}  // namespace game
