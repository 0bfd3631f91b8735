#pragma once

#include "screens/inventory/inventory_ui.h"

namespace game {

struct InventoryCell {
  CtlInventoryUI* store;
  StoredThing thing;
};

// A scroll or a material in a store: how many there are, and a scroll's power. The tile's colour is the
// scroll's quality, the frame's colour its kind. A tap chooses it.
class CtlInventoryItem : public GameComponent {
 public:
  SCENE(class ItemTile, tile);
  SCENE(Image, frame);
  SCENE(Text, itemName);
  SCENE(class CtlStars, stars);
  SCENE_MAYBE(class TextBar, proProcess);     // power of a scroll
  SCENE_MAYBE(class RunningWork, finishNow);  // while it is being activated
  ACTIONS(choose, finishActivate);

  void fill(const InventoryCell& cell);
  void choose() { cell_.store->choose(cell_.thing); }
  void finishActivate();

 private:
  InventoryCell cell_{};
};

}  // namespace game
