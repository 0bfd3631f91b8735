#pragma once

#include <string>
#include <string_view>

#include "game/hubs.h"

namespace game {

// How the player's brotherhood reads.
class BrotherhoodTexts : public GameModule {
 public:
  std::string getBroMemberTitle(std::string_view uuid) const;  // also of one who has left: a member
};

}  // namespace game
