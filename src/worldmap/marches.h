#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The armies that march over the battlefield on show.
class Marches : public GameModule {
 public:
  enum class Whose { player, fellow, other };
  struct March {
    std::string umid, from, to;
    int64_t start = 0, end = 0;  // by the server's clock
    Whose whose = Whose::other;
    XSONObject record;
  };

  // Each once, though several lists may have it: as the player's, else as his brotherhood's. On one way there
  // are five at most.
  std::vector<March> underWay() const;

  // The unit that stands for an army: the one that takes most room.
  struct Leader {
    std::string unitType;
    int64_t unitPhase = 0;
  };
  Leader leaderOf(const XSONObject& army) const;
};

}  // namespace game
