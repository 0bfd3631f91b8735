#include "engine/text.h"
#include "game/hubs.h"
#include "ui/popups.h"

namespace game {
namespace {

// Shows the yes/no question of `u->ask`, over whatever is open.
class CtlConfirmUI : public GameComponent {
 public:
  SCENE(Object, confirmUI);
  SCENE(Text, infoLable);
  ACTIONS(confirm, cancel);

  void eachFrame() override {
    infoLable->setText(u->popups->question());
    confirmUI->show(!u->popups->question().empty());
  }
  void confirm() { u->popups->answer(true); }
  void cancel() { u->popups->answer(false); }
};
COMPONENT(CtlConfirmUI);

}  // namespace
}  // namespace game
