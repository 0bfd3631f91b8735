#include "engine/button.h"
#include "engine/text.h"
#include "game/hubs.h"
#include "rules/gem_offers.h"

namespace game {
namespace {

// What gems can do now, over whatever is open: one sentence, and the price on the button.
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
      info->setText(offer->text);
      buttonUseGem->get<Text>()->setText(std::to_string(offer->price));
      buttonUseGem->show(i->gemOffers->isAffordable());
      buttonBuyMore->show(!i->gemOffers->isAffordable());
    }
    gemUsageUI->show(offer != nullptr);
  }
  void doUseGem() { i->gemOffers->doGemUsage(); }
  void leave() { i->gemOffers->close(); }
};
COMPONENT(CtlGemUsageUI);

}  // namespace
}  // namespace game
