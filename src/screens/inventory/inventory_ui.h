#pragma once

#include <string>

#include "data/inventory_kinds.h"
#include "data/unit_types.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Copies of a scroll, all of one level, or a material.
struct StoredThing {
  const InventoryKind* kind = &scrollKind;
  std::string id = {};
  int lv = 1;

  bool operator==(const StoredThing& other) const = default;
};

// The store of the player or of their brotherhood: scrolls, of one unit type at a time, and materials. A tap
// on one opens a panel for it over the right half.
class CtlInventoryUI : public GameComponent {
 public:
  SCENE(bool, brotherhood);  // the brotherhood's store, not the player's
  SCENE(Object, scrollPage, itemPage, scrollContainer, itemContainer, noScrolls, noItems);
  SCENE(Object, currentPowerPanel);
  SCENE(Image, currentPowerUnit);
  SCENE(class TextBar, currentPowerProcess);
  SCENE(Scroll, scrollView);
  SCENE(class CtlStars, currentPowerStars);
  SCENE(Text, unitPowerNumber);
  SCENE(class CtlInventoryOperate, operateUI);
  ACTIONS(openScrolls);

  void shown() override { openScrolls(); }
  void eachFrame() override;

  bool mayChoose() const;    // only the president may, in the brotherhood's store
  bool hasStore() const;     // false for the brotherhood's store while the player has none
  XSONObject owner() const;  // has "units", "scrolls", "compoundScrolls" and "items"
  int64_t getPhase(UnitType type) const;
  int64_t getCount(const StoredThing& thing) const;
  bool hasHigher(const StoredThing& thing) const;    // copies of a level above
  int64_t getPower(const StoredThing& thing) const;  // of a scroll; 0 for a material

  UnitType category = UnitType::heavyInfantry;
  StoredThing active;
  void choose(const StoredThing& thing);
  void showKind(UnitType type);  // shows the scrolls of this unit type
  void openScrolls();            // always starts at the same unit type

 private:
  void showPower();
  std::vector<StoredThing> scrolls() const;
  std::vector<StoredThing> items() const;
};

}  // namespace game
