#pragma once

#include "game/hubs.h"
#include "ui/text_bar.h"
#include "worldmap/army_row.h"
#include "worldmap/marches.h"

namespace game {

// Shows on `bar` how far a march has come, and the time that is left.
void showMarch(TextBar& bar, const Marches::March& march);

// A row for a march: its army, where it comes from, and how far it has come. The player can recall their own
// marches or speed them up.
class RTSMarchElement : public GameComponent {
 public:
  SCENE(RTSArmyElement, armyContainer);
  SCENE(Text, way, rallyType);
  SCENE(TextBar, marchLine);
  SCENE(Button, recallBtn, accelerateBtn);
  ACTIONS(openAccelerateUI, openRecallUI);
  std::string id;

  void fill(const Marches::March& march);
  void openAccelerateUI();
  void openRecallUI();
};

}  // namespace game
