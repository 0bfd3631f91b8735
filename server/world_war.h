#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class Account;
class World;

// The cities of the real world: each opens for attacks once a day, and the best attackers hold it until the
// next.
class WorldWar {
 public:
  explicit WorldWar(World& world);

  // The cities as they stand now, by id.
  XSONObject cities() const { return cities_; }
  XSONObject heldBy(const std::string& uuid, const std::string& ubid) const;
  void give(const std::string& ucid, const std::string& uuid);

  XSONObject playerRank() const;
  XSONObject brotherhoodRank() const;

  // An army sets out for a city whose window is open.
  void deploy(Account& account, const std::string& ucid, const XSONObject& units);

 private:
  void create();
  void expectWindow(const std::string& ucid);
  void raid(const std::string& ucid);
  void send(const std::string& ucid, const std::string& uuid, const XSONObject& army);
  XSONObject fighter(const std::string& uuid) const;  // as lists of battles show him
  void fight(const std::string& ucid, const std::string& uuid, const XSONObject& army);
  void closeWindow(const std::string& ucid);
  void tellBrotherhood(const Account& winner, const std::string& ucid);
  int64_t worthOf(const std::string& ucid) const;  // for the ranks
  int64_t windowOf(const std::string& ucid) const;
  void changed();

  World& world_;
  XSONObject cities_;
};

}  // namespace game::server
