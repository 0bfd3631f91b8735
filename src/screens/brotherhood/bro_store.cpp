#include "data/database.h"
#include "data/numbers.h"
#include "engine/text.h"
#include "rules/brotherhood.h"

namespace game {
namespace {

// Shows the brotherhood's stock of one resource, also when it is 0.
class BroStore : public GameComponent {
 public:
  SCENE(std::string, resource);
  SCENE(Text, amount);

  void eachFrame() override { amount->setText(getNumberText(i->brotherhood->getStock(resource))); }
};
COMPONENT(BroStore);

// Shows the brotherhood coins that the player has earned.
class BroCoins : public GameComponent {
 public:
  SCENE(Text, amount);

  void eachFrame() override { amount->setText(getNumberText(i->d->db["playerInfo"]["broCoin"].n(0))); }
};
COMPONENT(BroCoins);

}  // namespace
}  // namespace game
