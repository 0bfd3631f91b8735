#pragma once

#include <string>

#include "city/status_panel.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The labels at a building: its name, and what is going on there. They are drawn over all buildings, so that
// none hides them.
class BuildingPanels : public GameComponent {
 public:
  SCENE(StatusPanel, namePanel, upgradePanel, workPanel);
  SCENE(Object, coins);

  void updatePanelInfo(const std::string& buildingID);

 private:
  void showWork(const XSONObject& building);
  void showPrinting(const XSONObject& building);
  void showRun(bool runs, const std::string& text, float done);

  bool wasPrinting_ = false;
};

}  // namespace game
