#pragma once

#include <map>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Members of `playerInfo`: where a rule has found a hole in the tree, so that the next start fetches it from
// the server; and for which hole it has been fetched, so that the same one does not do so again.
inline constexpr std::string_view holeFound = "lacks", holeFetched = "lacked";

// Old saves: what later versions of the game have brought is added, and what must follow from the player's
// buildings is made to follow. Each start does it again; a tree that is up to date stays as it is.
class Repair : public GameModule {
 public:
  // What the game keeps in the tree since a later version. Once the server has told the time, and before
  // anything that it sends is put there.
  void addMissing();

  // A server that once erred may have told of a level that no table has, or of something that is no building.
  // The one comes down into its table, the other leaves the city.
  void mendBuildings(const XSONObject& player);

  // A rule has failed at a member that the player's tree lacks. When it does so again and again, the next
  // start fetches the tree from the server.
  void noteHole(const std::string& where);

  // All that brings a save up to date. Each thing by itself: what a save lacks besides ends none of the
  // others.
  void dbVersionCheck();

  // The stores and the camp hold what their buildings say, and the barrack's unit is there. A building of no
  // known kind ends it before the stores change.
  void dbFix();

 private:
  struct ScrollKind;
  static const ScrollKind scrollKinds[];

  void inventoryUpgrade();
  void upgradeScroll(const ScrollKind& kind, const std::string& id, const XSONObject& scroll);
  void addCurrentPower();

  std::map<std::string, int> holes_;  // how often each has been met
};

}  // namespace game
