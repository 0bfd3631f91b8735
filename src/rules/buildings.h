#pragma once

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

  // A new building, whose first level is under way from now on. Gives its number, or nothing when no more of
  // its kind may stand.
  std::string initSetting(std::string_view type, Vec3 at);

  // It was moved.
  void savePosition(std::string_view id, Vec3 at);

  // It leaves the city for good.
  void destroyBuildingTotally(std::string_view id);
};

}  // namespace game
