#include "data/database.h"
#include "data/numbers.h"
#include "engine/text.h"
#include "rules/arena.h"
#include "rules/opponents.h"
#include "ui/ready_chest.h"

namespace game {
namespace {

// Shows the player's place in the arena, and their arena coins.
class CtlArenaStanding : public GameComponent {
 public:
  SCENE(Text, place, arenaCoinCount);

  void shown() override { i->arena->getFirstMatch(); }  // its answer brings the place, too
  void eachFrame() override {
    const auto& match = i->opponents->arenaMatchData();
    place->setText(match.exists() ? getNumberText(match["arenaRank"].n()) : "- -");
    arenaCoinCount->setText(getNumberText(i->d->db["playerInfo"]["arena"]["arenaCoin"].n()));
  }
};
COMPONENT(CtlArenaStanding);

// The chest with the reward for the player's place in the arena.
class BtnArenaChest : public GameComponent {
 public:
  ACTIONS(getArenaRewards);

  void getArenaRewards() { i->arena->getArenaRewards(); }
  void eachFrame() override {
    if (i->arena->isArenaRewardsReady()) return get<ReadyChest>()->set(0);
    const bool isKnown = i->opponents->arenaMatchData().exists();
    get<ReadyChest>()->set(isKnown ? std::optional(i->arena->getArenaRewardsCountdown()) : std::nullopt);
  }
};
COMPONENT(BtnArenaChest);

}  // namespace
}  // namespace game
