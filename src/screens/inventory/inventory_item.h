#pragma once

#include "screens/inventory/inventory_ui.h"

namespace game {

struct InventoryCell {
  CtlInventoryUI* store;
  StoredThing thing;
};

// A scroll or a material in a store: how many there are, and how far a scroll has come. Its tile has the
// colour of the scroll's quality, the frame that of its kind. A touch chooses it.
class CtlInventoryItem : public GameComponent {
 public:
  SCENE(class ItemTile, tile);
  SCENE(Image, frame);
  SCENE(Text, itemName);
  SCENE(class CtlStars, stars);
  SCENE_MAYBE(class TextBar, proProcess);     // its power
  SCENE_MAYBE(class RunningWork, finishNow);  // while it is being activated
  ACTIONS(choose, finishActivate);

  void fill(const InventoryCell& cell);
  void choose() { cell_.store->choose(cell_.thing); }
  void finishActivate();

 private:
  InventoryCell cell_{};
};

}  // namespace game
