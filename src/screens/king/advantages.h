#pragma once

#include <string>

#include "game/hubs.h"

namespace game {

// One row of slots and all advantages that may lie there: the king's policies, or his equipment. Whoever
// touches a slot then chooses what lies in it.
class CtlKingAdvantageUI : public GameComponent {
 public:
  SCENE(std::string, type);  // "policy" or "equipment"
  SCENE(Object, slotList, advantageList, oneAdvantage);
  SCENE(class CtlKingAdvantageUpgradeUI, kingUpgradeUI);

  void shown() override { changingSlotIndex = -1; }
  void eachFrame() override;
  void hidden() override { oneAdvantage->hide(); }

  int changingSlotIndex = -1;  // that is being filled
  bool isChanging() const { return changingSlotIndex >= 0; }
  void fillSlot(std::string_view id);
  void tryGemUnlock();
  void openUpgradeUI(std::string_view id);
};

}  // namespace game
