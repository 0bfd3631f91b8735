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
  XSONObject operator[](std::string_view id) const;  // its record; no node when there is none

  // What a level of a kind costs and gives; no node beyond the highest.
  XSONObject row(std::string_view type, int64_t lv) const;
  // One column of these rows, added up over all buildings of the kind that stand.
  int64_t total(std::string_view type, std::string_view column) const;

  // What a new one takes.
  struct Price {
    int64_t material = 0, palaceLv = 0;
    int64_t standing = 0, most = 0;  // of its kind
    bool materialCheck = false, palaceCheck = false;
    bool isFull() const { return standing >= most; }
    bool isPossible() const { return !isFull() && materialCheck && palaceCheck; }
  };
  Price getPrice(std::string_view type) const;

  // The player pays first and then chooses a place. Until he has, the purchase is open, also over the end of
  // the game, and can be given back.
  bool buy(std::string_view type);
  bool hasOpenPurchase() const;
  void giveBack();
  // Its number; nothing, and the price is back, when no more of its kind may stand.
  std::string build(Vec3 at);

  // A new building, whose first level is under way from now on. Gives its number, or nothing when no more of
  // its kind may stand.
  std::string initSetting(std::string_view type, Vec3 at);

  // What the next level takes, with the player's bonuses.
  struct Upgrade {
    int64_t material = 0, seconds = 0;
    int64_t level = 0;         // of the player for the palace, of the palace for all others
    int64_t civilization = 0;  // its number; 0 for none
    std::string unit = {};     // that must have so many stars before the barrack may leave its level
    int64_t stars = 0;
    bool materialCheck = false, levelCheck = false, civilizationCheck = true, starsCheck = true;
    bool isPossible() const { return materialCheck && levelCheck && civilizationCheck && starsCheck; }
  };
  std::optional<Upgrade> getUpgrade(std::string_view id) const;  // nothing at the highest level

  // Pays, and the next level is under way. False when something is missing.
  bool upgrade(std::string_view id);
  bool finishNow(std::string_view id);  // false when nothing is under way
  void gemRequestFinishBuilding(std::string_view buildingID);

  // How many may grow at once, and how many more may begin to.
  int64_t getBuildingMaxUpgrade() const;
  int64_t getBuildingUpgradeQuota() const;

  // The palace skips the levels between. False when it is there already.
  bool directUpgardePalaceToLv(int64_t lv);

  void frame();  // completes what is due

  // How far the barrack has come, on the scale of the palace: 1 to 10.
  int64_t barrackLvToPalaceLv() const;

  // It was moved.
  void savePosition(std::string_view id, Vec3 at);

  // It leaves the city for good.
  void destroyBuildingTotally(std::string_view id);

 private:
  void reach(XSONObject record, int64_t lv);
};

}  // namespace game
