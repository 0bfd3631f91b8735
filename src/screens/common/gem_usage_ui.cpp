#include "data/database.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/text.h"
#include "game/hubs.h"
#include "rules/gem_offers.h"

namespace game {
namespace {

// Shows what gems can do now, over any screen: one sentence, and the price on the button.
class CtlGemUsageUI : public GameComponent {
 public:
  SCENE(Object, gemUsageUI);
  SCENE(Text, info);
  SCENE(Button, buttonUseGem);
  SCENE(Object, buttonBuyMore);
  ACTIONS(doUseGem, leave);

  void eachFrame() override {
    const auto* offer = i->gemOffers->shown();
    if (offer) {
      const bool isAffordable = i->gemOffers->isAffordable();
      info->setText(isAffordable ? offer->text : offer->text + "\n" + missing(offer->price));
      buttonUseGem->get<Text>()->setText(std::to_string(offer->price));
      buttonUseGem->show(isAffordable);
      buttonBuyMore->show(!isAffordable);
    }
    gemUsageUI->show(offer != nullptr);
  }
  void doUseGem() { i->gemOffers->doGemUsage(); }
  void leave() { i->gemOffers->close(); }

 private:
  std::string missing(int64_t price) const {
    return text("GemsMissing", {getNumberText(price), getNumberText(i->d->db["playerInfo"]["gem"].n())});
  }
};
COMPONENT(CtlGemUsageUI);

}  // namespace
}  // namespace game
