#pragma once

#include <string>

#include "game/hubs.h"

namespace game {

// How the council of the mightiest brotherhoods reads.
class CouncilTexts : public GameModule {
 public:
  std::string getCouncilElectionCountdown() const;
};

}  // namespace game
