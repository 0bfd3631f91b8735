#pragma once

#include <string>

#include "data/database.h"
#include "engine/routine.h"
#include "game/hubs.h"

namespace game {

// Brings the player from the first frame to the standing city: the server, the account, its data from this
// machine or from the server, and the first heartbeat. Start screens show the panel that stands here.
class Startup : public GameModule {
 public:
  enum class Panel {
    none,      // something is on its way
    servers,   // the player chooses a server
    accounts,  // and, when there are several on it, an account
    welcome,   // nobody is known there: register, log in, or play as a guest
  };
  Panel panel() const { return panel_; }

  // The player's tree is there and repaired, the links and the loop run: the city may stand up. It comes
  // again when the account was played elsewhere and everything has been fetched anew.
  engine::Signal<> ready;

  void begin();
  void fixedStep();
  void stop();  // the game is about to end

  void chooseServer(std::string_view serverName);
  void openAccount(std::string_view uuid);  // one that is known on this machine
  void enter(const XSONObject& player);     // with the tree that the server sent
  void refused();                           // the server did not let the player in
  void backToServers();

  bool tablesLoaded() const { return tablesLoaded_; }  // of the world's cities and nations

  // The account was played elsewhere: everything comes from the server again.
  void loginAgain();
  void closeLinks();  // to chat and world map

 private:
  void show(Panel panel);
  void wait(std::string_view what, engine::Routine steps);  // in place of what was waited for before
  void expect(std::string_view what);
  engine::Routine waitForServers();
  engine::Routine load(std::string uuid);
  void join();
  bool fetchAgain(const std::string& hole);
  engine::Routine meetServer();
  void finishInit();
  void loaded(Database::Load outcome);

  Panel panel_ = Panel::none;
  engine::Running steps_;
  std::string expected_;  // what the start waits for; empty while it waits for nothing but the player
  double expectedUntil_ = 0;
  bool tablesLoaded_ = false;
};

}  // namespace game
