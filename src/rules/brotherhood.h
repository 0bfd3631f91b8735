#pragma once

#include <string_view>

#include "game/hubs.h"

namespace game {

// The brotherhood that the player belongs to, and his place in it.
class Brotherhood : public GameModule {
 public:
  bool isPlayerInBrotherhood() const;
  bool isPresident() const { return hasRole("president"); }
  bool isOfficer() const { return hasRole("officer"); }

  // The player takes another name and nation.
  void renameMember(std::string_view name, std::string_view nation);

  // The army that the player borrowed may not be larger than his own camp allows.
  void checkBroArmy();

 private:
  bool hasRole(std::string_view role) const;
};

}  // namespace game
