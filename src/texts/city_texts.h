#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// How the cities of the world war read. A city is known by its id.
class CityTexts : public GameModule {
 public:
  std::string getCityName(std::string_view ucid) const;              // France - Paris
  std::string getWorldWarCityBuffText(std::string_view ucid) const;  // Cavalry Attack +12%; empty for none
  std::string getCityDeployTS(std::string_view ucid) const;          // 1,200 -10%
  std::string getCityDeployRank(std::string_view ucid) const;        // Rank #3

  // Until an attack window opens, or closes again.
  std::string getWindowCountdown(std::string_view ucid) const;

  // Of a player's public record.
  static std::string getBrotherhoodName(const XSONObject& player);  // "- -" for none
  static std::string getBrotherhoodIcon(const XSONObject& player);
};

}  // namespace game
