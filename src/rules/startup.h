#pragma once

#include <string>

#include "data/database.h"
#include "engine/routine.h"
#include "game/hubs.h"

namespace game {

// Brings the player from the first frame to the standing city: the server, the account, its data from this
// machine or from the server, and the first heartbeat. Start screens show the panel that stands here.
class Startup : public Rules {
 public:
  enum class Panel {
    none,      // something is on its way
    servers,   // the player chooses a server
    accounts,  // and, when there are several on it, an account
    welcome,   // nobody is known there: register, log in, or play as a guest
  };
  Panel panel() const { return panel_; }

  void begin();
  void fixedStep();

  void chooseServer(std::string_view serverName);
  void openAccount(std::string_view uuid);  // one that is known on this machine
  void enter(const XSONObject& player);     // with the tree that the server sent
  void refused();                           // the server did not send one
  void backToServers();

  // The account was played elsewhere: everything comes from the server again.
  void loginAgain();

 private:
  void wait(engine::Routine steps);  // takes the place of what was waited for before
  engine::Routine waitForServers();
  engine::Routine load(std::string uuid);
  engine::Routine meetServer();
  void finishInit();
  void loaded(Database::Load outcome);
  void showWelcome();

  Panel panel_ = Panel::none;
  engine::Running steps_;
  bool filesLoaded_ = false;
};

}  // namespace game
