#pragma once

#include <string_view>
#include <vector>

namespace game {

// What the player has not seen yet. Rules raise a flag: u->badges->newInventoryAdded = true. Scenes name it,
// for the red mark that is up meanwhile, and on the screen or page that lowers it by being open:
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

  // Those with these names, which stand with blanks between them; throws for one that there is not.
  using Flags = std::vector<bool Badges::*>;
  static Flags named(std::string_view names);

  bool isUp(const Flags& flags) const;  // any of them
  void lower(const Flags& flags);
};

}  // namespace game
