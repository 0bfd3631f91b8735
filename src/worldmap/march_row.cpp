#include "worldmap/march_row.h"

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

namespace game {

COMPONENT(RTSMarchElement);

void RTSMarchElement::fill(const Marches::March& march) {
  armyContainer->fill(march.record);
  way->setText(getPlaceName(march.from));
  const auto channel = march.record["ucid"].str("");
  const bool isOrdinary = channel.empty() || channel == "normal";
  rallyType->setText(isOrdinary ? text("NormalChannel") : "？？？");
  const auto left = march.end - i->d->serverTime;
  marchLine->set(1 - double(left) / double(std::max<int64_t>(1, march.end - march.start)),
                 getCountdownText(left));
  const bool isOwn = march.whose == Marches::Whose::player;
  recallBtn->show(isOwn);
  accelerateBtn->show(isOwn);
}

void RTSMarchElement::openAccelerateUI() {
  i->battlefields->chosen.march = id;
  u->openOver("rtsAccelerateUI");
}

void RTSMarchElement::openRecallUI() {
  u->ask(text("RecallHint"), [this, id = id] {
    const auto marches = i->marches->underWay();
    if (const auto march = marches.find(id); march != marches.end()) i->marches->recall(march->second);
  });
}

namespace {

// How much faster an army shall be, for gems. It closes when the army is there.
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
  std::optional<Marches::March> march() const;
};
COMPONENT(RTSAccelerateUI);

std::optional<Marches::March> RTSAccelerateUI::march() const {
  const auto marches = i->marches->underWay();
  const auto found = marches.find(i->battlefields->chosen.march);
  return found == marches.end() ? std::nullopt : std::optional(found->second);
}

int64_t RTSAccelerateUI::seconds(const Marches::March& march) const {
  return rounded(float(i->marches->secondsLeft(march)) * sliderItem->value());
}

void RTSAccelerateUI::eachFrame() {
  const auto chosen = march();
  if (!chosen && i->battlefields->active().exists()) return u->close("rtsAccelerateUI");
  const auto less = chosen ? seconds(*chosen) : 0, price = less > 0 ? i->marches->getAccePrice(less) : 0;
  effect->setText(less > 0 ? "- " + getReadableTime(*i->lng, less) : "- 0");
  buyPrice->set(price);
  setUsable(*buyBtn, less > 0 && i->d->db["playerInfo"]["gem"].n() >= price);
}

void RTSAccelerateUI::doAccelerate() {
  if (const auto chosen = march(); chosen && i->marches->hurry(*chosen, seconds(*chosen)))
    u->close("rtsAccelerateUI");
}

}  // namespace
}  // namespace game
