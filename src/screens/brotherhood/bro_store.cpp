#include "data/database.h"
#include "data/numbers.h"
#include "engine/text.h"
#include "rules/brotherhood.h"

namespace game {
namespace {

// How much the brotherhood has of one resource, also when that is nothing.
class BroStore : public GameComponent {
 public:
  SCENE(std::string, resource);
  SCENE(Text, amount);

  void eachFrame() override { amount->setText(getNumberText(i->brotherhood->getStock(resource))); }
};
COMPONENT(BroStore);

// The coins that the player has earned for it.
class BroCoins : public GameComponent {
 public:
  SCENE(Text, amount);

  void eachFrame() override { amount->setText(getNumberText(i->d->db["playerInfo"]["broCoin"].n(0))); }
};
COMPONENT(BroCoins);

}  // namespace
}  // namespace game
