#include "data/analysis.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/spies.h"
#include "texts/unit_texts.h"
#include "ui/amount_chooser.h"
#include "ui/marks.h"
#include "ui/popups.h"
#include "ui/requirement.h"

namespace game {
namespace {

// A button to the screen that sends the spies. While no spy can leave it is grey: then a tap says why, or
// does nothing if `rests` is set.
class BtnBuildingSpyMarch : public GameComponent {
 public:
  SCENE(Button, button);
  SCENE_MAYBE(Image, symbol);
  SCENE(bool, rests);
  ACTIONS(openMarch);

  void eachFrame() override {
    button->get<Image>()->setAvailable(i->spies->canMarch());
    if (rests) button->setUsable(i->spies->canMarch());
    if (symbol) symbol->setAvailable(i->spies->canMarch());
  }
  void openMarch();
};
COMPONENT(BtnBuildingSpyMarch);

void BtnBuildingSpyMarch::openMarch() {
  if (!i->spies->canMarch())
    return u->say(i->spies->isMarching() ? "SpyMarchWait" : "SpyNeedMore", Tone::bad);
  u->popups->open("marchSpyUI", u->popups->building());
  i->analysis->analysisEvent("SpyMarch", "", "", 1);
}

// A large picture of a spy, with the number of spies and the maximum.
class SpyPortrait : public GameComponent {
 public:
  SCENE(Image, unitIcon);
  SCENE(Text, owned);

  void eachFrame() override {
    unitIcon->setSprite(u->unitTexts->getSpyImage());
    owned->setText(u->unitTexts->getCurrentSpyPopulationDesc());
  }
};
COMPONENT(SpyPortrait);

// The screen to train spies.
class CtlTrainSpyUI : public GameComponent {
 public:
  SCENE(AmountChooser, count);
  SCENE(CtlRequirement, material, timeSand, places);
  SCENE(Button, BtnDoTrainSpy);
  ACTIONS(train);

  void created() override { count->reset(); }
  void eachFrame() override;
  void train();

 private:
  int64_t most_ = 0;
};
COMPONENT(CtlTrainSpyUI);

void CtlTrainSpyUI::eachFrame() {
  const auto most = i->spies->getMaxSpyNumber();
  count->setMost(most);
  if (std::exchange(most_, most) != most) count->takeSlider();  // the slider's new range changes the amount
  const auto wanted = count->amount();
  const auto cost = i->spies->getTrainCost(wanted);
  material->set(getNumberText(cost.material), cost.materialCheck);
  timeSand->set(getNumberText(cost.timeSand), cost.timeSandCheck);
  places->set(getNumberText(wanted) + "/" + getNumberText(cost.freePlaces), cost.placesCheck);
  setUsable(*BtnDoTrainSpy, wanted > 0 && cost.isPossible());
}

// The screen stays open, and keeps the chosen number.
void CtlTrainSpyUI::train() {
  const bool ready = i->spies->train(count->amount());
  u->say(ready ? "SpiesReady" : "SpiesCantTrain", ready ? Tone::good : Tone::bad);
}

// The screen to send all spies on a march.
class CtlSpyAttack : public GameComponent {
 public:
  SCENE(Button, BtnDoMarchSpy);
  ACTIONS(march);

  void eachFrame() override { setUsable(*BtnDoMarchSpy, i->spies->canMarch()); }
  void march() {
    const bool left = i->spies->march();
    u->close();
    u->say(left ? "SpiesSent" : "SpiesCantSend", left ? Tone::good : Tone::bad);
  }
};
COMPONENT(CtlSpyAttack);

}  // namespace
}  // namespace game
