#pragma once

#include <cstdint>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Who attacked whom, what it brought and cost: each report is settled once and kept, the oldest first.
class Reports : public GameModule {
 public:
  Reports();

  // Of his own attacks, and of those of others. A handle holds until the list changes; keep ids, "urid".
  enum class Side : uint8_t { attack, defence };
  XSONObject all(Side side) const;
  XSONObject byURID(Side side, std::string_view urid) const;  // no node when there is none
  bool remove(Side side, std::string_view urid);

  void addAttackReport(const XSONObject& report);
  void checkAttackReports();  // each frame: what a battle brought and cost, once it is over

  // Attacks on the player that the server tells of.
  void takeDefenseReports(const BSONObject& reports);
  void useRevenge(std::string_view urid);  // for this attack there is no other

 private:
  void normalBattleCallback(BSONObject answer);
  void book(XSONObject report);
  void settle(BSONObject& report);
  void loseUnits(const XSONObject& lost, const XSONObject& lent);
  void trim(Side side);
};

}  // namespace game
