#include "data/analysis.h"
#include "data/debug_log.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "net/remote_database_x.h"
#include "running/prompts.h"

namespace game {
namespace {

// Asks the player to share the game, and on which network.
class CtlShareUI : public GameComponent {
 public:
  ACTIONS(share, cancel);

  void eachFrame() override {
    if (!i->r->globalStatus()) hide();
  }
  void share(std::string_view network) {
    hide();
    i->prompts->startShare(network);
  }
  void cancel() {
    hide();
    i->analysis->analysisEvent("declineToShare", "", "", 1);
    i->prompts->declineToShare();
  }
};
COMPONENT(CtlShareUI);

// For developers: opens the request to share the game.
class BtnShareTest : public GameComponent {
 public:
  SCENE(Object, shareStartUI);
  void pressed(Pointer) override {
    if (xDebug::allowDebug) shareStartUI->show();
  }
};
COMPONENT(BtnShareTest);

// Covers the game while the player writes a post outside it, in portrait orientation. Turns the screen back
// soon after the player's return, or when nothing happens for some seconds.
class CtlProtraitMask : public GameComponent {
 public:
  SCENE(Object, ProtraitMask);

  void eachFrame() override;
  void focusChanged(bool hasFocus) override { isBack_ = hasFocus; }

 private:
  int frames_ = 0;   // since the player is back
  double idle_ = 0;  // seconds
  bool isBack_ = false;
};
COMPONENT(CtlProtraitMask);

void CtlProtraitMask::eachFrame() {
  if (!ProtraitMask->isOn()) {
    if (!i->prompts->isSharing()) return;
    frames_ = 0, idle_ = 0, isBack_ = false;
    ProtraitMask->show();
  }
  constexpr int settled = 5;
  constexpr double longest = 5;
  if (isBack_ || !i->prompts->isSharing()) ++frames_;
  idle_ += engine::gameClock().frameTime();
  if (frames_ < settled && idle_ < longest) return;
  engine::device().setOrientation(engine::Orientation::landscape);
  i->prompts->shareCallback();
  ProtraitMask->hide();
}

}  // namespace
}  // namespace game
