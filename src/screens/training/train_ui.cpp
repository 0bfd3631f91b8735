#include <algorithm>

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/text.h"
#include "rules/buff_manager.h"
#include "rules/training.h"
#include "rules/units.h"
#include "screens/training/train_item.h"
#include "ui/marks.h"
#include "ui/requirement.h"

namespace game {
namespace {

struct ArmyTraining {
  std::string_view name;
  Training::Army army;
  bool (Training::*train)(const Training::Amounts&);
  bool showsMessage, closes;  // after the training: shows a message; closes the screen
};
constexpr ArmyTraining armies[] = {
    {"city", Training::Army::city, &Training::train, true, true},
    {"worldMap", Training::Army::worldMap, &Training::rtsTrain, false, false},
    {"expedition", Training::Army::expedition, &Training::expeditionTrain, true, false}};

// The screen on which the player chooses how many units of each kind to train.
class CtlTrainUI : public GameComponent {
 public:
  SCENE(List<CtlTrainItem>, rows);
  SCENE(CtlRequirement, money, timeSand);
  SCENE_MAYBE(CtlRequirement, population);  // only for an army that needs room in the camp
  SCENE_MAYBE(Text, why);                   // says why there is no room
  SCENE(Object, BtnReset);
  SCENE(Button, BtnDoTrain);
  SCENE(std::string, army) = "city";  // or "worldMap", "expedition"
  ACTIONS(resetSliders, train);

  void created() override;
  void shown() override { resetSliders(); }
  void eachFrame() override;

  void resetSliders() { resetAll(rows); }
  void train();

 private:
  const ArmyTraining* training_ = nullptr;
};

COMPONENT(CtlTrainUI);

void CtlTrainUI::created() {
  training_ = std::ranges::find(armies, army, &ArmyTraining::name);
  if (training_ == std::end(armies)) throw std::invalid_argument("nobody trains for " + army);
  const bool inCamp = training_->army != Training::Army::expedition;
  for (const auto& row : rows) {
    row->count->openEnd = !inCamp;
    row->setPopulationShown(inCamp);
  }
}

void CtlTrainUI::eachFrame() {
  const auto room = i->training->getFreePopulation(training_->army);
  for (const auto& row : rows)
    row->fill(i->d->db["units"][row->unitType],
              getNumberText(i->training->getOwned(row->type(), training_->army)), room);

  const auto cost = i->training->getTrainCost(amountsIn(rows), training_->army);
  money->set(getNumberText(cost.money), cost.moneyCheck);
  const float left = i->bm->getTrainTimeFactor();
  timeSand->set(getNumberText(cost.timeSand), cost.timeSandCheck,
                left < 1 ? getNumberText(cost.fullTimeSand) : "");
  timeSand->icon->setSprite(left == 0 ? "frozenHourglass" : "timeSand");
  if (population) {
    population->set(
        getNumberText(cost.population) + "/" + getNumberText(std::max<int64_t>(0, cost.freePopulation)),
        cost.populationCheck);
    BtnReset->show(cost.freePopulation > 0);
    why->show(cost.freePopulation <= 0);
    why->setText(text(i->units->getMaxPopulation() > 0 ? "CampFull" : "NoCamp"));
  }

  setUsable(*BtnDoTrain, isAnyChosen(rows) && cost.isPossible());
}

void CtlTrainUI::train() {
  if (!((*i->training).*training_->train)(amountsIn(rows))) return;
  if (training_->showsMessage) u->say("TrainSuccess", Tone::good);
  if (training_->closes) u->close();
}

}  // namespace
}  // namespace game
