#pragma once

#include <cstdint>
#include <string>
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
  void remove(Side side, std::string_view urid);

  // The one that is read in detail.
  void read(Side side, std::string_view urid);
  Side openedSide() const { return opened_.side; }
  XSONObject opened() const { return byURID(opened_.side, opened_.urid); }

  void addAttackReport(const XSONObject& report);
  void checkAttackReports();  // each frame: what a battle brought and cost, once it is over
  XSONObject takeNews();      // the report of one that has just ended, once; no node for none

  // Attacks on the player that the server tells of.
  void takeDefenseReports(const BSONObject& reports);
  void useRevenge(std::string_view urid);      // for this attack there is no other
  void askBrotherhood(std::string_view urid);  // to avenge it: the attacker is wanted

 private:
  void normalBattleCallback(BSONObject answer);
  void book(XSONObject report);
  void settle(BSONObject& report);
  void loseUnits(const XSONObject& lost, const XSONObject& lent);
  void trim(Side side);

  std::string news_;  // its id
  struct {
    Side side = Side::attack;
    std::string urid;
  } opened_;
};

}  // namespace game
