#pragma once

#include <map>
#include <string>
#include <vector>

#include "data/durations.h"
#include "server/accounts.h"
#include "server/sample/make.h"

namespace game::server {

class World;

// All possible opponents in battle: the world's computer players and the other human players.
class Opponents {
 public:
  explicit Opponents(World& world);  // loads the computer players, or creates them

  // The computer players, the weakest first.
  std::vector<std::string> computers() const { return tree_["players"].keys(); }
  bool isComputer(const std::string& id) const { return tree_["players"].HasField(id); }
  XSONObject computer(const std::string& id);  // a computer player with the units and goods regained by now

  XSONObject info(const std::string& id) const;     // a player's playerInfo; no node for an unknown id
  XSONObject listed(const std::string& id) const;   // a player in lists: {nation, username, [brotherhood]}
  XSONObject profile(const std::string& id) const;  // the same with uuid and vipPoints; empty if unknown
  int64_t gloryMedals(const std::string& id) const;
  Points byHonour() const;  // all players, the most honoured first

  // A player's record as opponents may see it: army and stock, no secrets. No node for an unknown id.
  XSONObject record(const std::string& id);
  XSONObject target(const std::string& id);            // the same, as clients read a chosen target
  static XSONObject attacker(const Account& account);  // a human player's battle data
  bool isShielded(const std::string& id) const;
  bool mayAttack(const Account& player, const std::string& id) const;  // no shield, or matched before it
  void found(const Account& player, const std::string& id);            // notes a chosen target

  // Players of similar honour, reserved: for `reservedFor`, no other player is offered them.
  std::vector<std::string> reserve(const Account& player, size_t count);
  void free(const Account& player, const XSONObject& ids);

  // Books a battle's honour and losses for the defender. A human player's client gets the report and books
  // the losses itself.
  void settle(const std::string& defender, const XSONObject& report);
  // Books the losses and honour of a computer player's attack.
  void settleRaid(const std::string& raider, const XSONObject& report);
  void swapHonour(const std::string& one, const std::string& other);  // two computer players

  // Attacks on the player that the client has not confirmed yet. `lastArrived` says that the last answer has
  // reached the client, which confirms the attacks in it.
  XSONObject news(Account& account, bool lastArrived);
  static void append(XSONObject reports, const XSONObject& report);  // keeps the latest only

  static constexpr int64_t reservedFor = 10 * minuteMs;

 private:
  static XSONObject standing(const Account& account);  // the units, less losses not booked by the client yet
  struct Reservation {
    std::string by;
    int64_t until = 0;
  };
  void create();

  World& world_;
  XSONObject tree_;
  std::map<std::string, Reservation> reserved_;
  std::map<std::pair<std::string, std::string>, int64_t> found_;  // {player, chosen target}: valid until
};

// The parts of a player's playerInfo and units that others may see. Much of this comes from clients and could
// be of any size, so only known members are copied; `plain` holds a new player's units.
XSONObject shownInfo(const XSONObject& playerInfo);
XSONObject shownUnits(const XSONObject& units, const XSONObject& plain);

int barrackOf(int64_t palaceLevel);  // barrack level of a computer player

// A computer player with everything that a palace of this level allows.
XSONObject computerPlayer(const std::string& id, const std::string& name, const std::string& nation,
                          int palaceLevel, int64_t honour, int64_t campPercent);

}  // namespace game::server
