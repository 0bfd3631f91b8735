#include "engine/text.h"
#include "game/hubs.h"
#include "ui/popups.h"

namespace game {
namespace {

// The one question, over whatever is open.
class CtlConfirmUI : public GameComponent {
 public:
  SCENE(Object, confirmUI);
  SCENE(Text, infoLable);
  ACTIONS(confirm, cancel);

  void eachFrame() override {
    infoLable->setText(u->popups->question());
    confirmUI->show(!u->popups->question().empty());
  }
  void confirm() { answer(true); }
  void cancel() { answer(false); }

 private:
  void answer(bool yes) {
    engine::becameAnother(object());  // the next question
    u->popups->answer(yes);
  }
};
COMPONENT(CtlConfirmUI);

}  // namespace
}  // namespace game
