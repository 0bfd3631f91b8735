#include "worldmap/march_row.h"

#include "data/database.h"
#include "data/times.h"
#include "engine/button.h"
#include "engine/text.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_texts.h"

namespace game {

COMPONENT(RTSMarchElement);

void showMarch(TextBar& bar, const Marches::March& march) {
  const auto left = march.end - hubs().i->d->serverTime;
  bar.set(1 - double(left) / double(std::max<int64_t>(1, march.end - march.start)), getCountdownText(left));
}

void RTSMarchElement::fill(const Marches::March& march) {
  armyContainer->fill(march.record);
  way->setText(getPlaceName(march.from));
  const auto channel = march.record["ucid"].str("");
  const bool isOrdinary = channel.empty() || channel == "normal";
  rallyType->setText(isOrdinary ? text("NormalChannel") : "？？？");
  showMarch(*marchLine, march);
  const bool isOwn = march.whose == Marches::Whose::player;
  recallBtn->show(isOwn);
  accelerateBtn->show(isOwn);
}

void RTSMarchElement::openAccelerateUI() {
  i->battlefields->chosen.march = id;
  u->openOver("rtsAccelerateItemUI");
}

void RTSMarchElement::openRecallUI() {
  u->ask(text("RecallHint"), this, [this] {
    const auto marches = i->marches->underWay();
    if (const auto march = marches.find(id); march != marches.end()) i->marches->recall(march->second);
  });
}

}  // namespace game
