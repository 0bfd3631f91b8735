#include "data/database.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "engine/button.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "ui/amount.h"
#include "ui/marks.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_texts.h"
#include "worldmap/march_row.h"

namespace game {
namespace {

// Shows the chosen march above the player's accelerators. Closes when the march has arrived.
class RTSMarchAccelerateItemUI : public GameComponent {
 public:
  SCENE(Text, way, countdown);
  SCENE(TextBar, marchLine);

  void eachFrame() override;
};
COMPONENT(RTSMarchAccelerateItemUI);

void RTSMarchAccelerateItemUI::eachFrame() {
  const auto march = i->marches->chosen();
  if (!march && i->battlefields->active().exists()) return u->close("rtsAccelerateItemUI");
  if (!march) return;
  way->setText(getPlaceName(march->from) + " - " + getPlaceName(march->to));
  countdown->setText(getCountdownText(i->d->serverTime - march->start));
  showMarch(*marchLine, *march);
}

// Speeds up the chosen march for gems; the slider sets by how much. Closes when the march has arrived.
class RTSAccelerateUI : public GameComponent {
 public:
  SCENE(Text, effect);
  SCENE(Slider, sliderItem);
  SCENE(Amount, buyPrice);
  SCENE(Button, buyBtn);
  ACTIONS(doAccelerate);

  void shown() override { sliderItem->setValue(0); }
  void eachFrame() override;
  void doAccelerate();

 private:
  int64_t seconds(const Marches::March& march) const;
};
COMPONENT(RTSAccelerateUI);

int64_t RTSAccelerateUI::seconds(const Marches::March& march) const {
  return rounded(float(i->marches->secondsLeft(march)) * sliderItem->value());
}

void RTSAccelerateUI::eachFrame() {
  const auto chosen = i->marches->chosen();
  if (!chosen && i->battlefields->active().exists()) return u->close("rtsAccelerateUI");
  const auto less = chosen ? seconds(*chosen) : 0, price = less > 0 ? i->marches->getAccePrice(less) : 0;
  effect->setText(less > 0 ? "- " + getReadableTime(*i->lng, less) : "- 0");
  buyPrice->set(price);
  setUsable(*buyBtn, less > 0 && i->d->db["playerInfo"]["gem"].n() >= price);
}

void RTSAccelerateUI::doAccelerate() {
  if (const auto chosen = i->marches->chosen(); chosen && i->marches->speedUp(*chosen, seconds(*chosen)))
    u->close("rtsAccelerateUI");
}

}  // namespace
}  // namespace game
