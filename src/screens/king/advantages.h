#pragma once

#include <string>

#include "game/hubs.h"

namespace game {

// A page with a row of slots, and with all advantages that fit into them: the king's policies, or the king's
// equipment. After tapping a slot, the player chooses an advantage for it.
class CtlKingAdvantageUI : public GameComponent {
 public:
  SCENE(std::string, type);  // "policy" or "equipment"
  SCENE(Object, slotList, advantageList, oneAdvantage);
  SCENE(class CtlKingAdvantageUpgradeUI, kingUpgradeUI);

  void shown() override { changingSlotIndex = -1; }
  void eachFrame() override;
  void hidden() override { oneAdvantage->hide(); }

  int changingSlotIndex = -1;  // the slot that the player is filling; -1 for none
  bool isChanging() const { return changingSlotIndex >= 0; }
  void fillSlot(std::string_view id);
  void tryGemUnlock();
  void openUpgradeUI(std::string_view id);
};

}  // namespace game
