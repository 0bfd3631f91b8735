#include "engine/clock.h"
#include "engine/text.h"
#include "game/hubs.h"
#include "rules/rewards.h"
#include "texts/inventory_texts.h"
#include "ui/flip_effect.h"
#include "ui/item_tile.h"
#include "ui/rows.h"

namespace game {
namespace {

struct RewardShown {
  ThingLook look;
  int64_t count;
  size_t place;
};

// A card with one prize, which turns over when its turn comes.
class CtlRewardUIItem : public engine::Component {
 public:
  SCENE(AnimFlipEffect, card);
  SCENE(ItemTile, tile);
  SCENE(Text, rewardName);

  void shown() override {
    wait_ = 0;
    card->lay(false);
  }
  void eachFrame() override {
    constexpr double between = 0.12;  // seconds
    wait_ += engine::gameClock().frameTime();
    if (wait_ >= between * double(place_ + 1)) card->flipToFront();
  }
  void fill(const RewardShown& reward) {
    place_ = reward.place;
    tile->fill(reward.look.tile(reward.count));
    rewardName->setText(reward.look.name);
  }

 private:
  size_t place_ = 0;
  double wait_ = 0;
};
COMPONENT(CtlRewardUIItem);

// Shows what the player has just won, over any screen. The prizes have already been added to the player's
// tree.
class CtlRewardUI : public GameComponent {
 public:
  SCENE(Object, rewardUI, rewardObjList);
  ACTIONS(close);

  void eachFrame() override {
    std::vector<RewardShown> cards;
    for (const auto& prize : i->rewards->onShow())
      cards.push_back({u->inventoryTexts->getLook(prize), prize.count, cards.size()});
    rewardUI->show(!cards.empty());
    if (!cards.empty()) showRows<CtlRewardUIItem>(rewardObjList, "RewardItem", cards);
  }
  // Prizes that were won in the meantime show in the next frame.
  void close() {
    i->rewards->close();
    rewardUI->hide();
  }
};
COMPONENT(CtlRewardUI);

}  // namespace
}  // namespace game
