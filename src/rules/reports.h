#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Who attacked whom, what it brought and cost: each report is settled once and kept.
class Reports : public GameModule {
 public:
  Reports();

  // The lists: his own attacks and those of others, the oldest first, and all his battles on the world map,
  // the newest first. A handle holds until its list changes; keep ids, "urid".
  static constexpr std::string_view attacks = "attackReports", defences = "defenseReports",
                                    onMap = "arenaReports";
  XSONObject all(std::string_view list) const;
  XSONObject byURID(std::string_view list, std::string_view urid) const;  // no node when there is none
  void remove(std::string_view list, std::string_view urid);
  bool isAttack(std::string_view list, const XSONObject& report) const;  // of the player's; else he defended

  // The one that is read in detail.
  void read(std::string_view list, std::string_view urid);
  const std::string& openedList() const { return opened_.list; }
  XSONObject opened() const { return byURID(opened_.list, opened_.urid); }

  void addAttackReport(const XSONObject& report);
  void checkAttackReports();  // each frame: what a battle brought and cost, once it is over
  XSONObject takeNews();      // the report of one that has just ended, once; no node for none

  // Attacks on the player that the server tells of.
  void takeDefenseReports(const BSONObject& reports);
  // It sends those of the world map with each heartbeat, until it has heard what the player has thrown away.
  void leaveOutDeleted();
  void useRevenge(std::string_view urid);      // for this attack there is no other
  void askBrotherhood(std::string_view urid);  // to avenge it: the attacker is wanted

 private:
  void normalBattleCallback(BSONObject answer);
  void book(XSONObject report);
  void settle(BSONObject& report);
  void loseUnits(const XSONObject& lost, const XSONObject& lent);
  void trim(std::string_view list);

  std::string news_;  // its id
  struct {
    std::string list{attacks}, urid;
  } opened_;
};

}  // namespace game
