#pragma once

namespace game {

// What the player has not seen yet. Rules raise a badge, the screen that shows the news lowers it.
class Badges {
 public:
  bool newTaskDone = false;
  bool newMsgReceieved = false;
  bool newAttackReport = false;
  bool newDefenseReport = false;
  bool newInventoryAdded = false;
  bool newBroChatReceived = false;
  bool newBroApplicant = false;
  bool isChestReadyToOpen = false;
  bool newChestAdded = false;
};

}  // namespace game
