#pragma once

#include <string_view>

#include "data/xson_object.h"
#include "engine/routine.h"
#include "game/hubs.h"

namespace game {

// The ways out of the game, wanted or not. What the player did reaches the server and the disk first, as far
// as both can be had.
class Leaving : public Rules {
 public:
  void logoutGame();  // back to the choice of servers
  void quitGame();

  // Says why the server refused; when the account is in use elsewhere, the game stops.
  void showErrorInfo(const BSONObject& answer);

  // No command leaves any more, and the maintenance screen shows this text.
  void exitProcess(std::string_view textKey);

 private:
  engine::Routine leave(bool quit);
  bool leaving_ = false;
};

}  // namespace game
