#pragma once

#include <string>

#include "city/status_panel.h"
#include "game/hubs.h"

namespace game {

// What is written at a building: its name and what is going on there. It lies over all buildings, so that
// none hides it.
class BuildingPanels : public GameComponent {
 public:
  SCENE(StatusPanel, namePanel, upgradePanel, alchemyPanel);
  SCENE(Object, coins);

  void updatePanelInfo(const std::string& buildingID);

 private:
  bool wasPrinting_ = false;
};

}  // namespace game
