#pragma once

#include <string>

#include "engine/random.h"
#include "server/accounts.h"

namespace game::server {

class World;

// Attacks that computer players start by themselves: on human players about every six hours, and on each
// other, so that the rankings change.
class Raids {
 public:
  explicit Raids(World& world);

 private:
  void round();
  void raid(const Account& victim);  // by a computer player of similar honour
  void duel();
  XSONObject attack(const std::string& raider, const std::string& victim, engine::Random& chance);

  World& world_;
};

}  // namespace game::server
