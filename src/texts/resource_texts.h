#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// How the player's resources read: what he has, what his city makes of them, and the money that banks print.
class ResourceTexts : public GameModule {
 public:
  // Of "money", "material", "timeSand", "civilizationRes" and "gem".
  int64_t getCurrent(std::string_view resName) const;
  float getCurrentPercent(std::string_view resName) const;           // how full its store is; 1 for gems
  std::string getCurrentDetail(std::string_view resName) const;      // 1,250/3,000
  std::string getCurrentProduction(std::string_view resName) const;  // +1,650/h
  std::string getProductionText(int64_t anHour) const;

  // How much more than its buildings alone yield: all bonuses; the council's share in money and material; and
  // how long a doubling that the player bought goes on.
  std::string getBoostTotalText(std::string_view resName) const;
  std::string getSCBoostText(std::string_view resName) const;
  std::string getBoostCountdownText(std::string_view resName) const;

  // Of all that the player can own; "none" and empty for anything else.
  std::string getResourceIcon(std::string_view resName) const;
  std::string getResChestIcon(std::string_view resName) const;
  std::string getResourceDetailTitle(std::string_view resName) const;  // over what a gauge tells of it
  std::string getResourceShowName(std::string_view resName) const;

  // Of a building's record; of any but a printing bank that nothing is printed.
  std::string getBankPrintTimeLeft(const XSONObject& building) const;
  float getBankPrintProcess(const XSONObject& building) const;  // 0 begun .. 1 done
  // What a printing brings; and against one of the highest level.
  std::string getBankPrintProduction(const XSONObject& building) const;
  float getBankPrintProductionProcess(const XSONObject& building) const;
};

}  // namespace game
