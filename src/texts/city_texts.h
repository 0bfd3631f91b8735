#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Texts about the cities of the world war; `ucid` is a city's id.
class CityTexts : public GameModule {
 public:
  std::string getCityName(std::string_view ucid) const;              // France - Paris
  std::string getWorldWarCityBuffText(std::string_view ucid) const;  // Cavalry Attack +12%; empty for none
  std::string getCityDeployTS(std::string_view ucid) const;          // 1,200 -10%
  std::string getCityDeployRank(std::string_view ucid) const;        // Rank #3

  // Time until the city's attack window opens or, while it is open, closes.
  std::string getWindowCountdown(std::string_view ucid) const;

  // A player's brotherhood, from the public record of the player.
  static std::string getBrotherhoodName(const XSONObject& player);  // "- -" for none
  static std::string getBrotherhoodIcon(const XSONObject& player);
};

}  // namespace game
