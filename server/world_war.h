#pragma once

#include <string>

#include "data/xson_object.h"
#include "server/sample/names.h"

namespace game::server {

class Account;
class World;

// The cities of the real world. Each opens for attacks once a day, and its best attackers hold it until the
// next window.
class WorldWar {
 public:
  explicit WorldWar(World& world);

  XSONObject cities() const { return cities_; }  // by id, with members that clients do not get
  Names all() const { return cities_.keys(); }
  Names heldBy(const std::string& uuid, const std::string& ubid) const;  // by the player or the brotherhood

  // Cities as the client of `reader` gets them. Unknown ids are left out.
  XSONObject shown(const Names& ucids, const Account& reader) const;

  void give(const std::string& ucid, const Names& owners);

  XSONObject playerRank() const;
  XSONObject brotherhoodRank() const;

  // Sends an army to a city whose window is open: a holder's army defends the city until the window closes,
  // any other attacks it. For each of the `illusions`, the army counts as one more army of its size.
  void deploy(Account& account, const std::string& ucid, const XSONObject& units, int64_t illusions);

 private:
  void create();
  XSONObject newCities() const;
  void spreadWindows();
  Names rivalsFor(const std::string& ucid) const;
  // False for computer players who are not among the city's rivals: they may defeat a human holder, but never
  // become one.
  bool mayHold(const std::string& ucid, const std::string& uuid) const;
  void removeUnfitOwners(const std::string& ucid);
  void scheduleWindow(const std::string& ucid);
  Names ownersOf(const std::string& ucid) const;
  XSONObject holderOf(const std::string& ucid, const Account& reader) const;
  bool isOpen(const std::string& ucid) const;
  void raid(const std::string& ucid, int number);
  std::string similarPlayer(const Account& holder) const;  // a computer player of similar honour
  void send(const std::string& ucid, const std::string& uuid, const XSONObject& units, int64_t illusions);
  XSONObject fighter(const std::string& uuid) const;  // a player in lists of battles
  XSONObject attackerOf(const XSONObject& march) const;
  XSONObject defenderOf(const std::string& ucid, const std::string& holder) const;
  void fight(const std::string& ucid);  // for the army that has waited longest
  void score(const std::string& ucid, const std::string& uuid, int64_t points, bool won);
  void closeWindow(const std::string& ucid);
  void reward(const std::string& ucid, const std::string& uuid, int64_t points, bool holds);
  void rewardBrotherhood(const Account& winner, const std::string& ucid);
  int64_t worthOf(const std::string& ucid) const;  // for the ranks
  int64_t windowOf(const std::string& ucid) const;

  World& world_;
  int64_t day_, march_;  // milliseconds from a city's window to the next, and until an army arrives
  XSONObject cities_;
};

}  // namespace game::server
