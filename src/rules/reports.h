#pragma once

#include <set>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Battle reports: who attacked whom, what it brought and cost. Each report is booked once, and then kept.
class Reports : public GameModule {
 public:
  Reports();

  // The lists: the player's attacks and attacks on the player, the oldest first, and all their battles on the
  // world map, the newest first. A handle is valid until its list changes, so keep the report's id, "urid".
  static constexpr std::string_view attacks = "attackReports", defences = "defenseReports",
                                    onMap = "arenaReports";
  XSONObject all(std::string_view list) const;
  XSONObject byURID(std::string_view list, std::string_view urid) const;  // no node when there is none
  void remove(std::string_view list, std::string_view urid);
  bool isAttack(std::string_view list, const XSONObject& report) const;  // else the player defended

  // The report that the player has opened.
  void read(std::string_view list, std::string_view urid);
  const std::string& openedList() const { return opened_.list; }
  XSONObject opened() const { return byURID(opened_.list, opened_.urid); }

  void addAttackReport(const XSONObject& report);
  void checkAttackReports();  // each frame: books the report of a battle that is over
  XSONObject takeNews();      // the report of a battle that has just ended, once; else no node

  // Attacks on the player that the server tells of.
  void takeDefenseReports(const BSONObject& reports);
  // Removes deleted reports of the world map again: the server sends them with each heartbeat until it knows
  // of the deletion.
  void leaveOutDeleted();
  void useRevenge(std::string_view urid);      // an attack can be avenged only once
  void askBrotherhood(std::string_view urid);  // to avenge this attack

 private:
  void normalBattleCallback(BSONObject answer);
  void book(XSONObject report);
  void settle(BSONObject& report);
  void loseUnits(const XSONObject& lost, const XSONObject& lent);
  void trim(std::string_view list);

  std::string news_;                         // id of the report for `takeNews`
  std::set<std::string, std::less<>> told_;  // deleted reports of which the next heartbeat tells
  struct {
    std::string list{attacks}, urid;
  } opened_;
};

}  // namespace game
