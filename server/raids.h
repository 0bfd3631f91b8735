#pragma once

#include <string>

#include "engine/random.h"
#include "server/accounts.h"

namespace game::server {

class World;

// What computer players attack by themselves: people about every six hours, and each other, so that the
// rankings move.
class Raids {
 public:
  explicit Raids(World& world);

 private:
  void round();
  void raid(const Account& victim);  // by a computer player of near honour
  void duel();
  XSONObject attack(const std::string& raider, const std::string& victim, engine::Random& chance);

  World& world_;
};

}  // namespace game::server
