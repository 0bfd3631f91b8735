#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class Account;
class World;

// Wars between two brotherhoods: a day in which their members attack each other for points.
class BrotherhoodWars {
 public:
  explicit BrotherhoodWars(World& world);

  void declare(const std::string& ubid);  // against a brotherhood of similar honour that is at peace

  // Members of the enemy brotherhood whose honour is nearest to the player's: {uuid: record, validUntil}.
  XSONObject opponents(const std::string& uuid) const;

  // Whether a player may attack this member of the enemy now. `fought` counts an attack and its points.
  bool mayAttack(const std::string& uuid, const std::string& opponent) const;
  void fought(const Account& account, const XSONObject& report);

  void settle(const std::string& ubid);           // ends one side's war after a day, or if the enemy is gone
  void endWarsAgainst(const std::string& enemy);  // `enemy` no longer exists: ends the war for the other side

  // A brotherhood's report of a war that has ended, with the prize.
  static XSONObject report(const XSONObject& enemy, int64_t ownPoints, int64_t enemyPoints, int64_t time);

 private:
  void scheduleWar(const std::string& ubid);
  void skirmish(const std::string& ubid, int64_t until);
  int64_t allowedAttacks(const std::string& uuid, const std::string& ubid) const;
  void score(const XSONObject& own, const std::string& uuid, int64_t stars);
  XSONObject enemyOf(const XSONObject& brotherhood) const;  // no node in peace

  World& world_;
};

}  // namespace game::server
