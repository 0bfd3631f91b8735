#pragma once

#include <cstdint>
#include <string>

#include "data/xson_object.h"
#include "engine/random.h"
#include "server/accounts.h"
#include "server/arena.h"
#include "server/base/schedule.h"
#include "server/base/store.h"
#include "server/opponents.h"
#include "server/options.h"
#include "server/raids.h"

namespace game::server {

class Battlefields;
class BrotherhoodWars;
class Brotherhoods;
class Council;
class Marches;
class Presidents;
class Thrones;
class WorldWar;

// The state of the whole game world: tables, settings, players, and all that is going to happen.
class World {
 public:
  World(const ServerOptions& options, const engine::Clock& clock, Store& store);
  ~World();

  int64_t now() const { return schedule.now(); }

  // A player's complete tree, as a client needs it after a log-in: the player's own sections, the shared ones
  // and the static tables. `password` is the one that the client has just proved.
  XSONObject wholeTree(const Account& account, const std::string& password) const;

  // Creates an account with this player's tree. An empty `password` stands for that of the ready accounts.
  Account& addAccount(const XSONObject& player, const std::string& serverName, const std::string& password);
  bool isPassword(const Account& account, const std::string& password) const;

  // Returns a new random generator for each event, so that one player's luck does not affect another's.
  engine::Random chance(const Account& account);

  // Called when a player joins or leaves a brotherhood or changes their name: updates the player on the world
  // map. `left` is the brotherhood that the player has left, or empty; if it no longer exists, its war ends.
  void updateOnMap(const std::string& uuid, const std::string& left);

  bool isPlaying(const std::string& uuid) const;  // a human player whose client has sent a heartbeat lately

  // Puts a message into the mailbox; it travels with every heartbeat until the player confirms it.
  void mail(Account& account, XSONObject message);

  const ServerOptions& options;
  Store& store;
  Schedule schedule;
  XSONObject tables, settings;
  std::string tablesHash;  // clients with other tables must log in anew
  XSONObject newcomer;     // the tree of a new player; what clients report must have the same form
  XSONObject texts;        // newer than those of the clients: {"DE": {"version": 2, "texts": {key: text}}}
  Accounts accounts;
  Opponents opponents;
  Arena arena;
  Raids raids;

  // Created in this order: the constructor of each may use only those above it.
  std::unique_ptr<Brotherhoods> brotherhoods;
  std::unique_ptr<BrotherhoodWars> wars;
  std::unique_ptr<Presidents> presidents;
  std::unique_ptr<WorldWar> worldWar;
  std::unique_ptr<Council> council;
  std::unique_ptr<Battlefields> battlefields;
  std::unique_ptr<Marches> marches;
  std::unique_ptr<Thrones> thrones;

  std::map<std::string, std::string> mapKeys;  // {uuid: session key of the player's map link}

 private:
  void mend(const XSONObject& record) const;  // adds what an account's record lacks
  void updateSettingsVersion();

  std::vector<std::pair<std::string, std::string>> printed_;  // {name, JSON text} of the static tables
};

}  // namespace game::server
