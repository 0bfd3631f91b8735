#include <algorithm>

#include "data/lng_manager.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "rules/buff_manager.h"
#include "rules/training.h"
#include "screens/training/train_item.h"
#include "ui/marks.h"
#include "ui/requirement.h"

namespace game {
namespace {

// The screen on which the player chooses how many units of each kind to train.
class CtlTrainUI : public GameComponent {
 public:
  SCENE(List<CtlTrainItem>, rows);
  SCENE(CtlRequirement, money, timeSand, population);
  SCENE(Button, BtnDoTrain);
  SCENE(bool, isRTSTrain);  // for the army of the world map
  ACTIONS(resetSliders, train);

  void created() override;
  void shown() override { resetSliders(); }
  void eachFrame() override;

  void resetSliders();
  void train();

 private:
  Training::Army army() const { return isRTSTrain ? Training::Army::worldMap : Training::Army::city; }
  Training::Amounts amounts() const;
};

COMPONENT(CtlTrainUI);

void CtlTrainUI::created() {
  for (const auto& row : rows) row->setArmy(army());
}

Training::Amounts CtlTrainUI::amounts() const {
  Training::Amounts amounts{};
  for (const auto& row : rows) amounts[row->type()] = row->count->amount();
  return amounts;
}

void CtlTrainUI::eachFrame() {
  const auto wanted = amounts();
  const auto cost = i->training->getTrainCost(wanted, army());
  money->set(getNumberText(cost.money), cost.moneyCheck);
  const float left = i->bm->getTrainTimeFactor();
  timeSand->set(getNumberText(cost.timeSand), cost.timeSandCheck,
                left < 1 && cost.fullTimeSand > 0 ? getNumberText(cost.fullTimeSand) : "");
  timeSand->icon->setSprite(left == 0 ? "frozenHourglass" : "timeSand");
  population->set(
      getNumberText(cost.population) + "/" + getNumberText(std::max<int64_t>(0, cost.freePopulation)),
      cost.populationCheck && cost.freePopulation > 0);

  const bool any = std::ranges::any_of(wanted, [](int64_t amount) { return amount > 0; });
  setUsable(*BtnDoTrain, any && cost.isPossible());
}

void CtlTrainUI::resetSliders() {
  for (const auto& row : rows) row->count->reset();
}

void CtlTrainUI::train() {
  if (isRTSTrain) return void(i->training->rtsTrain(amounts()));
  if (!i->training->train(amounts())) return;
  u->say("TrainSuccess", Tone::good);
  u->close();
}

}  // namespace
}  // namespace game
