#pragma once

#include "screens/inventory/inventory_ui.h"

namespace game {

// The chosen thing of a store, over the right half of its list: what it is and gives, and a page for each
// thing that can be done with it.
class CtlInventoryOperate : public GameComponent {
 public:
  SCENE(CtlInventoryUI, store);
  SCENE(class CtlInventoryItem, mainInventoryItem);
  SCENE(Text, unitName, itemDesc);
  SCENE(Object, attributes);
  SCENE(class CtlStars, levels);  // of the copies; a touch chooses others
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
