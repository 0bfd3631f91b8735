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

// Everything that the server knows: the tables, the players, and what is going to happen.
class World {
 public:
  World(const ServerOptions& options, const engine::Clock& clock, Store& store);
  ~World();

  int64_t now() const { return schedule.now(); }

  // The whole tree of a player, as a client needs it to begin: his own sections, what he shares with all, and
  // the static tables. `password` is the one that the client just proved.
  XSONObject wholeTree(const Account& account, const std::string& password) const;

  // A new player begins with this tree. Without a password of his own, he has that of the ready accounts.
  Account& addAccount(const XSONObject& player, const std::string& serverName, const std::string& password);
  bool isPassword(const Account& account, const std::string& password) const;

  // A source of chance of its own for each event, so that one player's luck does not shift another's.
  engine::Random chance(const Account& account);

  // Whoever joins or leaves a brotherhood or takes a name comes by here, so that the world map shows him as
  // he is now. `left` is the brotherhood that he was in, or empty.
  void introduce(const std::string& uuid, const std::string& left);

  bool isPlaying(const std::string& uuid) const;  // a person whose client has spoken lately

  // Puts a message into the mailbox; it travels with every heartbeat until the player confirms it.
  void mail(Account& account, XSONObject message);

  const ServerOptions& options;
  Store& store;
  Schedule schedule;
  XSONObject tables, settings;
  std::string tablesSum;  // clients have the tables of their last log-in
  XSONObject newcomer;    // the tree of a new player: what everybody has, whatever clients tell
  XSONObject texts;       // that are newer than the clients': {"DE": {"version": 2, "texts": {key: text}}}
  Accounts accounts;
  Opponents opponents;
  Arena arena;
  Raids raids;

  // In the order in which they are made: each knows those above it.
  std::unique_ptr<Brotherhoods> brotherhoods;
  std::unique_ptr<BrotherhoodWars> wars;
  std::unique_ptr<Presidents> presidents;
  std::unique_ptr<WorldWar> worldWar;
  std::unique_ptr<Council> council;
  std::unique_ptr<Battlefields> battlefields;
  std::unique_ptr<Marches> marches;
  std::unique_ptr<Thrones> thrones;

  std::map<std::string, std::string> mapKeys;  // by uuid: what enciphers his link to the world map

 private:
  void mend(const XSONObject& record, bool isWhole) const;  // of an account
  void countSettings();

  std::vector<std::pair<std::string, std::string>> printed_;  // the static tables as they travel
};

}  // namespace game::server
