#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "engine/routine.h"
#include "game/hubs.h"

namespace game {

// Ends the game, at the player's wish or not. Unsent and unsaved changes are sent and saved first, as far as
// server and disk allow.
class Leaving : public GameModule {
 public:
  Leaving();

  void logoutGame();  // back to the choice of servers
  void quitGame();    // also when the window is closed

  // Says why the server refused; when the account is in use elsewhere, the game stops.
  void showErrorInfo(const BSONObject& answer);

  // Stops all commands and shows this text on the maintenance screen.
  void exitProcess(std::string_view textKey);

  // New settings may redirect players to another app of the store: that ends the game, and nothing is sent
  // any more.
  void redirectCheck(const XSONObject& newGameSettings);
  const std::string& grandRedirectID() const { return grandRedirectID_; }  // id in the store; empty for none

 private:
  engine::Routine leave();
  void endPlay();
  bool leaving_ = false, quit_ = false;
  std::string grandRedirectID_;
};

}  // namespace game
