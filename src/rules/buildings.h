#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The buildings of the player's city: a record each, by its number, and how many of each kind stand.
class Buildings : public GameModule {
 public:
  struct Standing {
    std::string id;
    XSONObject record;
  };
  std::vector<Standing> all() const;
  XSONObject operator[](std::string_view id) const;  // a building's record; no node when there is none

  // The table's row for a level of a kind: its costs and yields; no node beyond the highest.
  XSONObject row(std::string_view type, int64_t lv) const;
  // One column of these rows, added up over all buildings of the kind that stand.
  int64_t total(std::string_view type, std::string_view column) const;

  // Price and requirements of a new building.
  struct Price {
    int64_t material = 0, palaceLv = 0;
    int64_t standing = 0, most = 0;  // of its kind: how many there are, and may be
    bool materialCheck = false, palaceCheck = false;
    bool isFull() const { return standing >= most; }
    bool isPossible() const { return !isFull() && materialCheck && palaceCheck; }
  };
  Price getPrice(std::string_view type) const;

  // The player pays first, then chooses a place. Until then the purchase is open, and `giveBack`
  // refunds it. The game calls that when it ends, and again at its next start.
  bool buy(std::string_view type);
  bool hasOpenPurchase() const;
  void giveBack();
  // Builds what was bought and returns its id. Returns nothing, and refunds the price, when no more buildings
  // of this kind are allowed.
  std::string build(Vec3 at);

  // Adds a building and starts the construction of its first level, without a payment. Returns its id, or
  // nothing when no more buildings of this kind are allowed.
  std::string initSetting(std::string_view type, Vec3 at);

  // Price and requirements of the next level, with the player's bonuses.
  struct Upgrade {
    int64_t material = 0, seconds = 0;
    int64_t level = 0;         // needed level of the player for the palace, of the palace for other buildings
    int64_t civilization = 0;  // number of the one that must have evolved; 0 for none
    std::string unit = {};     // needs `stars` stars before the barrack can be upgraded
    int64_t stars = 0;
    bool materialCheck = false, levelCheck = false, civilizationCheck = true, starsCheck = true;
    bool isPossible() const { return materialCheck && levelCheck && civilizationCheck && starsCheck; }
  };
  std::optional<Upgrade> getUpgrade(std::string_view id) const;  // nothing at the highest level

  // Pays and starts the next level. False when something is missing.
  bool upgrade(std::string_view id);
  bool finishNow(std::string_view id);  // false when no level is under construction
  void gemRequestFinishBuilding(std::string_view buildingID);

  // How many buildings can be upgraded at the same time, and how many more upgrades can start now.
  int64_t getBuildingMaxUpgrade() const;
  int64_t getBuildingUpgradeQuota() const;

  // Raises the palace to this level at once. False when it has that level already.
  bool directUpgardePalaceToLv(int64_t lv);

  void frame();  // completes constructions that are due

  // The barrack's level converted to the scale of palace levels, 1 to 10.
  int64_t barrackLvToPalaceLv() const;

  // Call after a building was moved.
  void savePosition(std::string_view id, Vec3 at);

  // Removes a building for good.
  void destroyBuildingTotally(std::string_view id);

 private:
  void reach(XSONObject record, int64_t lv);
};

}  // namespace game
