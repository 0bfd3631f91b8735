#include "game/hubs.h"
#include "rules/brotherhood.h"

namespace game {
namespace {

// Stands first on each window of the brotherhood, and closes it when the player is in none. So no other
// component has to check.
class NeedsBrotherhood : public GameComponent {
 public:
  void eachFrame() override {
    if (!i->brotherhood->isPlayerInBrotherhood()) u->close(object().name());
  }
};
COMPONENT(NeedsBrotherhood);

// For the screens to join or create a brotherhood: opens the hall instead as soon as the player is a member.
class NeedsNoBrotherhood : public GameComponent {
 public:
  void eachFrame() override {
    if (i->brotherhood->isPlayerInBrotherhood()) u->open("broInfoUI");
  }
};
COMPONENT(NeedsNoBrotherhood);

}  // namespace
}  // namespace game
