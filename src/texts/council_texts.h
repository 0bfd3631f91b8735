#pragma once

#include <string>

#include "game/hubs.h"

namespace game {

// How the council of the mightiest brotherhoods reads.
class CouncilTexts : public Rules {
 public:
  std::string getCouncilElectionCountdown() const;
};

}  // namespace game
