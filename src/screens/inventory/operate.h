#pragma once

#include "screens/inventory/inventory_ui.h"

namespace game {

// The panel for the chosen thing of a store: its description, its bonuses, and a page for each action.
class CtlInventoryOperate : public GameComponent {
 public:
  SCENE(CtlInventoryUI, store);
  SCENE(class CtlInventoryItem, mainInventoryItem);
  SCENE(Text, unitName, itemDesc);
  SCENE(Object, attributes);
  SCENE(class CtlStars, levels);  // level of the copies; a tap chooses another
  SCENE(Object, activateTab, upgradeTab, craftTab, sellTab);
  ACTIONS(chooseLv);

  void open();
  void eachFrame() override;
  void chooseLv(std::string_view lv) { store->active.lv = getNumberFromString(lv); }

 private:
  void showGains();
  std::string getUnitKind(std::string_view unit) const;
};

}  // namespace game
