#pragma once

#include "game/hubs.h"
#include "ui/text_bar.h"
#include "worldmap/army_row.h"
#include "worldmap/marches.h"

namespace game {

// How far it is, and how long it still takes.
void showMarch(TextBar& bar, const Marches::March& march);

// An army on its way to a place, and how far it is. The player may call his own back, or hurry it.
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
