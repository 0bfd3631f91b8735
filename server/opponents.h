#pragma once

#include <map>
#include <string>
#include <vector>

#include "data/durations.h"
#include "server/accounts.h"
#include "server/sample/make.h"

namespace game::server {

class World;

// Everybody whom a player can meet in battle: the computer players of this world and the other people.
class Opponents {
 public:
  explicit Opponents(World& world);  // with what the disk holds of them, or new ones

  // The computer players, the weakest first.
  std::vector<std::string> computers() const { return tree_["players"].keys(); }
  bool isComputer(const std::string& id) const { return tree_["players"].HasField(id); }
  XSONObject computer(const std::string& id);  // one of them, with the units and goods that he has by now

  XSONObject info(const std::string& id) const;     // somebody's playerInfo; no node for nobody
  XSONObject listed(const std::string& id) const;   // as lists show him: {nation, username, [brotherhood]}
  XSONObject profile(const std::string& id) const;  // the same with uuid and vipPoints; empty for nobody
  int64_t gloryMedals(const std::string& id) const;
  Points byHonour() const;  // everybody, the most honoured first

  // What others may know of somebody: his army, his stock, no secrets. No node when nobody has this id.
  XSONObject record(const std::string& id);
  XSONObject target(const std::string& id);            // the same, as a chosen target's game reads it
  static XSONObject attacker(const Account& account);  // with all that he fights with
  bool isShielded(const std::string& id) const;
  bool mayAttack(const Account& player, const std::string& id) const;  // no shield, or found before it
  void found(const Account& player, const std::string& id);            // his target

  // Some of those whose honour is near; nobody else is offered them for a while.
  std::vector<std::string> reserve(const Account& player, size_t count);
  void free(const Account& player, const XSONObject& ids);

  // Takes from the defender what the report says, and tells a person about it.
  void settle(const std::string& defender, const XSONObject& report);
  // Takes from a computer player what his attack has cost, and gives him its honour.
  void settleRaid(const std::string& raider, const XSONObject& report);
  void swapHonour(const std::string& one, const std::string& other);  // two computer players

  // Attacks that an account has not heard of yet. It has when it speaks again after the answer with them.
  XSONObject news(Account& account, bool lastArrived);
  static void append(XSONObject reports, const XSONObject& report);  // only so many are kept

  static constexpr int64_t reservedFor = 10 * minuteMs;

 private:
  static XSONObject standing(const Account& account);  // his units, without those who have fallen
  struct Reservation {
    std::string by;
    int64_t until = 0;
  };
  void create();

  World& world_;
  XSONObject tree_;
  std::map<std::string, Reservation> reserved_;
  std::map<std::pair<std::string, std::string>, int64_t> found_;  // a player and his target: until when
};

// What others may see of somebody's playerInfo and units. Much of it is as his client told it, and could be
// of any size; `plain` are a newcomer's units.
XSONObject shownInfo(const XSONObject& playerInfo);
XSONObject shownUnits(const XSONObject& units, const XSONObject& plain);

int barrackOf(int64_t palaceLevel);  // a computer player's

// A computer player who has come as far as a palace of this level allows.
XSONObject computerPlayer(const std::string& id, const std::string& name, const std::string& nation,
                          int palaceLevel, int64_t honour, int64_t campPercent);

}  // namespace game::server
