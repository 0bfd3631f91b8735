#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "engine/routine.h"
#include "game/hubs.h"

namespace game {

// The ways out of the game, wanted or not. What the player did reaches the server and the disk first, as far
// as both can be had.
class Leaving : public GameModule {
 public:
  Leaving();

  void logoutGame();  // back to the choice of servers
  void quitGame();    // also when the window is closed

  // Says why the server refused; when the account is in use elsewhere, the game stops.
  void showErrorInfo(const BSONObject& answer);

  // No command leaves any more, and the maintenance screen shows this text.
  void exitProcess(std::string_view textKey);

  // New settings may end this game in favour of another one of the store. Nothing is sent from then on.
  void redirectCheck(const XSONObject& newGameSettings);
  const std::string& grandRedirectID() const { return grandRedirectID_; }  // its id there; empty for none

 private:
  engine::Routine leave();
  void endPlay();
  bool leaving_ = false, quit_ = false;
  std::string grandRedirectID_;
};

}  // namespace game
