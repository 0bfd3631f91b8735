#pragma once

#include <string>

#include "data/unit_types.h"
#include "game/hubs.h"
#include "rules/training.h"
#include "ui/amount_chooser.h"
#include "ui/stars.h"

namespace game {

// One kind of unit on the training screen.
class CtlTrainItem : public GameComponent {
 public:
  SCENE(std::string, unitType);
  SCENE(Image, textBG, unitIcon, resIcon, timeSandIcon, populationIcon);
  SCENE(Text, unitName, resNumber, timeSandNumber, populationNumber, ownCount);
  SCENE(CtlStars, stars);
  SCENE(AmountChooser, count);
  SCENE(Colour, openPlate, lockedPlate, lockedText);

  void created() override;
  void eachFrame() override;

  UnitType type() const { return type_; }
  void setArmy(Training::Army army);

 private:
  void showUnit();
  void showLocked();

  UnitType type_{};
  Training::Army army_{};
  Colour openText_;
};

}  // namespace game
