#pragma once

#include <string>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// How the player's resources read: what he has, what his city makes of them, and the money that banks print.
class ResourceTexts : public Rules {
 public:
  // Of a building's record; of any but a printing bank that nothing is printed.
  std::string getBankPrintTimeLeft(const XSONObject& building) const;
  float getBankPrintProcess(const XSONObject& building) const;  // 0 begun .. 1 done
};

}  // namespace game
