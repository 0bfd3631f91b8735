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

// What the player owns, or his brotherhood: scrolls, always of one kind of units, and materials. A touch on
// one opens a panel over the right half, which belongs to the chosen thing.
class CtlInventoryUI : public GameComponent {
 public:
  SCENE(bool, brotherhood);  // whose store it is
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

  bool mayChoose() const;    // the president alone uses what belongs to all
  bool isThere() const;      // who has no brotherhood has none of its things
  XSONObject owner() const;  // has "units", "scrolls", "compoundScrolls" and "items"
  int64_t getPhase(UnitType type) const;
  int64_t getCount(const StoredThing& thing) const;
  bool hasHigher(const StoredThing& thing) const;    // copies of a level above
  int64_t getPower(const StoredThing& thing) const;  // of a scroll; 0 for a material

  UnitType category = UnitType::heavyInfantry;
  StoredThing active;
  void choose(const StoredThing& thing);
  void showKind(UnitType type);  // whose scrolls are on show
  void openScrolls();            // always of the same kind of units

 private:
  void showPower();
  std::vector<StoredThing> scrolls() const;
  std::vector<StoredThing> items() const;
};

}  // namespace game
