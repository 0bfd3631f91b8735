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

  bool ofBrotherhood = false;  // its locked types read "?"

  void created() override;

  // Call it each frame. `unit` is the record of this type in an army: unitPhase (0 while it is locked),
  // price, trainTime and star. `own` is the number of units as text, `room` the population that the chosen
  // ones may take.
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

// The amounts that the player has chosen in these rows.
PerUnitType<int64_t> amountsIn(const List<CtlTrainItem>& rows);
bool isAnyChosen(const List<CtlTrainItem>& rows);
void resetAll(const List<CtlTrainItem>& rows);

}  // namespace game
