#pragma once

#include <string>

#include "data/unit_types.h"
#include "data/xson_object.h"
#include "game/hubs.h"
#include "ui/amount_chooser.h"
#include "ui/stars.h"

namespace game {

// One kind of unit of which the player chooses some: to train, to borrow, to send.
class CtlTrainItem : public GameComponent {
 public:
  SCENE(std::string, unitType);
  SCENE(Image, textBG, unitIcon, resIcon, timeSandIcon, populationIcon);
  SCENE(Text, unitName, resNumber, timeSandNumber, populationNumber, ownTitle, ownCount);
  SCENE(CtlStars, stars);
  SCENE(AmountChooser, count);
  SCENE(Colour, openPlate, lockedPlate, lockedText, lockedNumber);

  bool ofBrotherhood = false;  // whose kinds have no name until it has them

  void created() override;

  // Each frame. The record of its kind in an army has unitPhase, 0 while there is none, price, trainTime and
  // star; `room` is the population that the chosen ones may take.
  void fill(const XSONObject& unit, std::string_view own, int64_t room);

  UnitType type() const { return type_; }
  void setPopulationShown(bool yes);
  void setCostShown(bool yes);  // money and time sand

 private:
  void showUnit(const XSONObject& unit, int64_t population);
  void showLocked();

  UnitType type_{};
  Colour openText_;
};

// What the player has chosen in the rows of one army.
PerUnitType<int64_t> amountsIn(const List<CtlTrainItem>& rows);
bool isAnyChosen(const List<CtlTrainItem>& rows);
void resetAll(const List<CtlTrainItem>& rows);

}  // namespace game
