#pragma once

#include <map>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Members of `playerInfo`. `failingField`: the missing field that rules keep failing at; the next start then
// fetches the tree from the server. `refetchedField`: the field that it was last fetched for, so that the
// same one does not cause a second fetch.
inline constexpr std::string_view failingField = "lacks", refetchedField = "lacked";

// Migrates old saves: adds what later versions of the game introduced, and recomputes what follows from the
// player's buildings. Runs at each start, and is idempotent.
class Repair : public GameModule {
 public:
  // Adds the members that later versions of the game introduced. Called once the server's time and the
  // section `battles` are stored, but before the rest of the answer, which may need these members.
  void addMissing();

  // Mends what a faulty server may have sent: lowers levels that no table has to the highest one, and removes
  // records that are no buildings.
  void mendBuildings(const XSONObject& player);

  // Called when a rule has failed at a member that the player's tree lacks. If that happens again and again,
  // the next start fetches the tree from the server.
  void noteMissingField(const std::string& where);

  // Runs all migrations. Each is guarded, so that a failure does not stop the others.
  void dbVersionCheck();

  // Recomputes the limits of stores and camp from their buildings, and unlocks the barrack's unit. A building
  // of unknown kind stops it before the limits change.
  void dbFix();

 private:
  struct ScrollKind;
  static const ScrollKind scrollKinds[];

  void inventoryUpgrade();
  void upgradeScroll(const ScrollKind& kind, const std::string& id, const XSONObject& scroll);
  void addCurrentPower();

  std::map<std::string, int> failureCounts_;  // how often rules have failed at each missing member
};

}  // namespace game
