#include "data/numbers.h"
#include "engine/button.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "rules/ledger.h"
#include "ui/amount.h"
#include "ui/marks.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_items.h"
#include "worldmap/map_texts.h"

namespace game {
namespace {

// Buys one to ten of the chosen weapon or accelerator for gems.
class RTSBuyItemUI : public GameComponent {
 public:
  SCENE(ItemTile, thing);
  SCENE(Text, itemName, currentNr);
  SCENE(Slider, sliderItem);
  SCENE(Amount, buyPrice);
  SCENE(Button, buyBtn);
  ACTIONS(buyItem);

  void shown() override { sliderItem->setValue(0); }
  void eachFrame() override;
  void buyItem();

 private:
  int64_t count() const { return std::clamp<int64_t>(truncated(sliderItem->value() * 10), 1, 10); }
  Entries cost() const;
};
COMPONENT(RTSBuyItemUI);

Entries RTSBuyItemUI::cost() const {
  const auto& item = i->battlefields->chosen.item;
  return {{"playerInfo.gem", -count() * i->mapItems->rules(item)["price"].n()},
          {"playerInfo.rts.items." + item + ".own", count()}};
}

void RTSBuyItemUI::eachFrame() {
  const auto& item = i->battlefields->chosen.item;
  if (item.empty()) return;
  thing->fill(getMapItemLook(item));
  itemName->setText(getMapItemTitle(item));
  currentNr->setText(std::to_string(count()));
  buyPrice->set(-cost()[0].second);
  setUsable(*buyBtn, i->ledger->covers(cost()));
}

void RTSBuyItemUI::buyItem() {
  if (i->ledger->spend(cost())) u->close("rtsBuyItemUI");
}

}  // namespace
}  // namespace game
