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

  void declare(const std::string& ubid);  // against one of near honour that is at peace

  // Members of the other side whose honour is nearest to his: {uuid: record, validUntil}.
  XSONObject opponents(const std::string& uuid) const;

  // Whether somebody may attack somebody now; and what the attack brought.
  bool mayAttack(const std::string& uuid, const std::string& opponent) const;
  void fought(const Account& account, const XSONObject& report);

  void settle(const std::string& ubid);    // when the war is over
  void endWith(const std::string& enemy);  // it is no more, and so is its war

  // What a brotherhood reads about a war that it has fought, with its prize.
  static XSONObject report(const XSONObject& enemy, int64_t ownPoints, int64_t enemyPoints, int64_t time);

 private:
  void expectEnd(const std::string& ubid);
  void skirmish(const std::string& ubid, int64_t until);
  int64_t chancesOf(const std::string& uuid, const std::string& ubid) const;
  void score(const XSONObject& own, const std::string& uuid, int64_t stars);
  XSONObject enemyOf(const XSONObject& brotherhood) const;  // no node in peace

  World& world_;
};

}  // namespace game::server
