#pragma once

#include <string>

#include "data/database.h"
#include "engine/routine.h"
#include "game/hubs.h"

namespace game {

// The start of the game, until the city stands: choice of server and account, the player's data from this
// machine or from the server, and the first heartbeat. The start screens show `panel()`.
class Startup : public GameModule {
 public:
  enum class Panel {
    none,      // waiting for data
    servers,   // the player chooses a server
    accounts,  // the player chooses one of several accounts on the server
    welcome,   // no account is known there: register, log in, or play as a guest
  };
  Panel panel() const { return panel_; }

  // Fired when the player's tree is loaded and repaired, and links and loop run: the city can be shown. Fired
  // again when all data has been fetched anew, as the account was played elsewhere.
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

  // Logs in again to fetch all data from the server: the account was played elsewhere, or the saved data is
  // incomplete.
  void loginAgain();
  void closeLinks();  // to chat and world map

 private:
  void show(Panel panel);
  void wait(std::string_view what, engine::Routine steps);  // replaces what was waited for before
  void expect(std::string_view what);
  engine::Routine waitForServers();
  engine::Routine load(std::string uuid);
  void join();
  bool fetchAgain(const std::string& hole);
  engine::Routine awaitHeartbeat();
  void finishInit();
  void loaded(Database::Load outcome);

  Panel panel_ = Panel::none;
  engine::Running steps_;
  std::string expected_;  // what the start waits for; empty while it waits for nothing but the player
  double expectedUntil_ = 0;
  bool tablesLoaded_ = false;
};

}  // namespace game
