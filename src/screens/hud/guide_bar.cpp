#include "engine/animation.h"
#include "engine/clock.h"
#include "engine/text.h"
#include "rules/guide.h"
#include "ui/popups.h"

namespace game {
namespace {

// The HUD's bar with the guide's next task; a tap opens the lesson about it.
class GuideBar : public GameComponent {
 public:
  SCENE(Text, guideTitle);
  ACTIONS(openGuideDetails);

  void eachFrame() override {
    const auto task = i->guide->openLesson();
    guideTitle->setText(text(task + "Name"));
    if (std::exchange(task_, task) != task) get<engine::Animation>()->restart("nudge");
  }
  void openGuideDetails() {
    u->popups->closeButtons();  // of a building: the lesson may need the ground
    i->guide->openGuideDetails();
  }

 private:
  std::string task_;
};
COMPONENT(GuideBar);

// A light that runs around the border of its parent while the guide shows the target notice.
class AnimTrail : public GameComponent {
 public:
  SCENE(std::string, targetNotice);
  SCENE(float, totalTime) = 3;  // seconds for once around

  void eachFrame() override;

 private:
  double way_ = 0;  // 0..1 around
};
COMPONENT(AnimTrail);

void AnimTrail::eachFrame() {
  if (i->guide->active() == targetNotice)
    way_ = std::fmod(way_ + engine::gameClock().frameTime() / totalTime, 1);
  const Vec2 size = object().parent()->size();
  float left = float(way_) * 2 * (size.x + size.y);
  Vec2 at{-size.x / 2, size.y / 2};  // from the upper left along each side in turn
  for (const Vec2 side : {Vec2{1, 0}, {0, -1}, {-1, 0}, {0, 1}}) {
    const float length = side.x != 0 ? size.x : size.y, step = std::min(left, length);
    at = at + side * step;
    left -= step;
  }
  object().setLocal({at.x, at.y, 0});
}

}  // namespace
}  // namespace game
