#pragma once

#include <string>

#include "data/xson_object.h"
#include "server/sample/names.h"

namespace game::server {

class Account;
class World;

// The cities of the real world: each opens for attacks once a day, and the best attackers hold it until the
// next.
class WorldWar {
 public:
  explicit WorldWar(World& world);

  XSONObject cities() const { return cities_; }  // by id, with what only the server knows
  Names all() const { return cities_.keys(); }
  Names heldBy(const std::string& uuid, const std::string& ubid) const;  // by him or his brotherhood

  // The same as the client of `reader` gets them. Who is no city is left out.
  XSONObject shown(const Names& ucids, const Account& reader) const;

  void give(const std::string& ucid, const Names& owners);

  XSONObject playerRank() const;
  XSONObject brotherhoodRank() const;

  // An army sets out for a city whose window is open. One of its holders sends it to stand there until the
  // window closes. It counts for `illusions` more of its size.
  void deploy(Account& account, const std::string& ucid, const XSONObject& units, int64_t illusions);

 private:
  void create();
  XSONObject newCities() const;
  void spreadWindows();
  Names rivalsFor(const std::string& ucid) const;
  // Who is no rival for it may take it from a person, but leaves again.
  bool mayStay(const std::string& ucid, const std::string& uuid) const;
  void leaveToRivals(const std::string& ucid);
  void expectWindow(const std::string& ucid);
  Names ownersOf(const std::string& ucid) const;
  XSONObject holderOf(const std::string& ucid, const Account& reader) const;
  bool isOpen(const std::string& ucid) const;
  void raid(const std::string& ucid, int number);
  std::string equalOf(const Account& holder) const;  // a computer player who may raid him
  void send(const std::string& ucid, const std::string& uuid, const XSONObject& units, int64_t illusions);
  XSONObject fighter(const std::string& uuid) const;  // as lists of battles show him
  XSONObject attackerOf(const XSONObject& march) const;
  XSONObject defenderOf(const std::string& ucid, const std::string& holder) const;
  void fight(const std::string& ucid);  // the army that has waited longest
  void score(const std::string& ucid, const std::string& uuid, int64_t points, bool won);
  void closeWindow(const std::string& ucid);
  void reward(const std::string& ucid, const std::string& uuid, int64_t points, bool holds);
  void tellBrotherhood(const Account& winner, const std::string& ucid);
  int64_t worthOf(const std::string& ucid) const;  // for the ranks
  int64_t windowOf(const std::string& ucid) const;

  World& world_;
  int64_t day_, march_;  // from window to window, and until an army arrives
  XSONObject cities_;
};

}  // namespace game::server
