#pragma once

#include <string_view>
#include <vector>

namespace game {

// Flags for news that the player has not seen yet. A rule raises one: u->badges->newInventoryAdded = true.
// Scenes name flags for the red mark that shows while one is raised (`Badge`), and for the screen or page
// that lowers them while it is open (`Seen`):
//
//   <use template="Badge" flags="newAttackReport newDefenseReport" at="top right"/>
//   <column name="inventoryUI" component="CtlInventoryUI Seen" flags="newInventoryAdded">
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

  // Returns the flags with these names, separated by blanks; throws std::invalid_argument for an unknown
  // name.
  using Flags = std::vector<bool Badges::*>;
  static Flags named(std::string_view names);

  bool isUp(const Flags& flags) const;  // whether any of them is raised
  void lower(const Flags& flags);
};

}  // namespace game
