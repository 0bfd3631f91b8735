#include "game/hubs.h"
#include "rules/brotherhood.h"

namespace game {
namespace {

// First on each window of the brotherhood: it closes as soon as the player has none. So nothing inside has to
// ask.
class NeedsBrotherhood : public GameComponent {
 public:
  void eachFrame() override {
    if (!i->brotherhood->isPlayerInBrotherhood()) u->close(object().name());
  }
};
COMPONENT(NeedsBrotherhood);

// The ways into one make room for the hall as soon as he is a member.
class NeedsNoBrotherhood : public GameComponent {
 public:
  void eachFrame() override {
    if (i->brotherhood->isPlayerInBrotherhood()) u->open("broInfoUI");
  }
};
COMPONENT(NeedsNoBrotherhood);

}  // namespace
}  // namespace game
