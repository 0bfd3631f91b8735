#include "engine/scene.h"
#include "engine/scroll.h"
#include "game/hubs.h"

namespace game {
namespace {

// Fills a list with copies of a template, so that its look can be judged before code fills it.
class CtlDynamicCreate : public engine::Component {
 public:
  SCENE(std::string, item);  // a template
  void started() override {
    constexpr int copies = 10;
    for (int k = 0; k < copies; ++k) engine::make(item, object());
  }
};
COMPONENT(CtlDynamicCreate);

// For a scroll view: starts at the left end and the last row, as a chat does.
class ScrollRectInit : public engine::Component {
 public:
  void started() override {
    get<Scroll>()->setScrollX(0);
    get<Scroll>()->setScrollY(0);
  }
};
COMPONENT(ScrollRectInit);

}  // namespace
}  // namespace game
