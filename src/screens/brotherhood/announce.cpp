#include "data/typed_text.h"
#include "engine/input_field.h"
#include "rules/brotherhood.h"

namespace game {
namespace {

// The form for the president's announcement to all members.
class CtlBroAnnounceUI : public GameComponent {
 public:
  SCENE(InputField, announcement);
  ACTIONS(doAnnounce, tellLimit);

  void eachFrame() override {
    if (!i->brotherhood->isPresident()) u->close(object().name());
  }
  void doAnnounce();
  void tellLimit() { u->say("MsgMax100", Tone::bad); }
};
COMPONENT(CtlBroAnnounceUI);

void CtlBroAnnounceUI::doAnnounce() {
  const auto words = censorInput(announcement->text());
  if (words.empty()) return u->say("BroAnnounceHint", Tone::bad);
  if (!i->brotherhood->announce(words)) return;
  announcement->setText("");
  u->close(object().name());
}

}  // namespace
}  // namespace game
