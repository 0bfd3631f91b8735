#pragma once

namespace game {

// What the player has not seen yet. Rules raise a badge, the screen that shows the news lowers it.
class Badges {
 public:
  bool newDefenseReport = false;
  bool newMsgReceieved = false;
  bool newBroApplicant = false;
};

}  // namespace game
