#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Texts about the player's resources: stocks, production, and the money that banks print.
class ResourceTexts : public GameModule {
 public:
  // `resName` is "money", "material", "timeSand", "civilizationRes" or "gem".
  int64_t getCurrent(std::string_view resName) const;
  float getCurrentPercent(std::string_view resName) const;           // how full its store is; 1 for gems
  std::string getCurrentDetail(std::string_view resName) const;      // 1,250/3,000
  std::string getCurrentProduction(std::string_view resName) const;  // +1,650/h
  std::string getProductionText(int64_t anHour) const;

  // Production bonuses: all of them together; the council's share, for money and material; and the time that
  // is left of a doubling that the player bought.
  std::string getBoostTotalText(std::string_view resName) const;
  std::string getSCBoostText(std::string_view resName) const;
  std::string getBoostCountdownText(std::string_view resName) const;

  // Sprites and texts of anything that the player can own; "none" and empty for an unknown name.
  std::string getResourceIcon(std::string_view resName) const;
  std::string getResChestIcon(std::string_view resName) const;
  std::string getResourceDetailTitle(std::string_view resName) const;  // title of what its gauge explains
  std::string getResourceShowName(std::string_view resName) const;

  // `building` is a record. Anything but a printing bank reads as not printing.
  std::string getBankPrintTimeLeft(const XSONObject& building) const;
  float getBankPrintProcess(const XSONObject& building) const;  // 0 begun .. 1 done
  // The money that one printing yields; and its share of what a bank of the highest level yields.
  std::string getBankPrintProduction(const XSONObject& building) const;
  float getBankPrintProductionProcess(const XSONObject& building) const;
};

}  // namespace game
