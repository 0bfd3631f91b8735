#include "data/database.h"
#include "engine/text.h"
#include "game/hubs.h"

namespace game {
namespace {

// The king's window, with policies, equipment and treasury.
class CtlKingAdvantageUI2 : public GameComponent {
 public:
  SCENE(Text, maxHint);

  void shown() override {
    maxHint->setText(text("MaxSingleBuff", {std::to_string(i->d->db["gameSettings"]["maxSingleBuff"].n())}));
  }
};
COMPONENT(CtlKingAdvantageUI2);

}  // namespace
}  // namespace game
