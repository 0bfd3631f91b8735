#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "data/entries.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The player's brotherhood: its members and their ranks, how to join and to leave, gifts to it, and its
// blessings for members. The section "brotherhood" is shared by all members: rules change the player's copy
// at once, so that the screen shows it, and the server sends the true state with each heartbeat.
class Brotherhood : public GameModule {
 public:
  Brotherhood();

  bool isPlayerInBrotherhood() const { return !getUBID().empty(); }
  std::string getUBID() const;
  int64_t getBrotherhoodLv() const { return getStock("lv"); }
  float getBrotherhoodLvProcess() const;  // progress to the next level, 0 to 1; 1 from level 100 on
  int64_t getOppBrotherhoodLv() const;    // of the enemy in the war
  float getOppBrotherhoodLvProcess() const;
  // A number of the brotherhood: its stores "money", "material", "timeSand" and "civilizationRes", "lv" and
  // others. 0 when the player has no brotherhood.
  int64_t getStock(std::string_view name) const;

  // Members are identified by their player ids. `member` returns no node for an unknown id.
  XSONObject member(std::string_view id) const;
  bool isPresident() const;
  bool isOfficer() const;
  bool isPresident(std::string_view id) const { return hasRole(id, "president"); }
  bool isOfficer(std::string_view id) const { return hasRole(id, "officer"); }
  // The president first, then the members by their contribution; in the second list by their points in the
  // war.
  std::vector<XSONObject> getBrotherhoodMemberList() const;
  std::vector<XSONObject> getProBrotherhoodMemberList() const;
  std::vector<XSONObject> getOppBrotherhoodMemberList() const;  // the enemy's, by points

  // Ways to join. `joinList` holds the brotherhoods that the server found last; no node before its first
  // answer.
  void brotherhoodGetList();
  void brotherhoodSearch(std::string_view name);
  const XSONObject& joinList() const { return joinList_; }
  void applyBrotherhood(std::string_view ubid);
  bool hasApplied(std::string_view ubid) const { return applied_.contains(ubid); }
  int64_t getBrotherhoodCreatePrice() const;  // in material
  // Paid when the command is queued, and refunded when the server refuses, as for a name that is taken.
  bool createBrotherhood(std::string_view name, std::string_view icon, std::string_view desc);

  void quitBrotherhood();
  bool announce(std::string_view words);  // president only

  // Gives to the brotherhood. `wanted` has amounts by id, in "resource", "scroll", "compoundScroll" and
  // "item". An amount that the player doesn't have is left out; the others are given. The player gets `gains`
  // at once, and coins and mission points when the server has agreed. False when nothing is left to give.
  bool donateToBrotherhood(const XSONObject& wanted, const Entries& gains = {});

  // The next level of a blessing, "1" to "13".
  struct Blessing {
    std::string_view resource;  // paid besides time sand; empty for none
    int64_t price, timeSand, brotherhoodLv;
    bool resCheck, timeSandCheck, lvCheck, isMaxLv;
    bool isPossible() const { return resCheck && timeSandCheck && lvCheck && !isMaxLv; }
  };
  Blessing getBlessing(std::string_view index) const;
  bool broUpgradeBuff(std::string_view index);  // president only

  // Replaces the section "brotherhood" by a newer one from the server. Keeps its tables, which later
  // heartbeats leave out.
  void replaceBroData(XSONObject section);
  // Takes the section from the answer to a command. Does nothing while another change to shared data is
  // queued or in flight: the answer lacks that change, and the next heartbeat brings both.
  void takeAnswer(const BSONObject& answer);
  void forgetBrotherhood();  // the player is in no brotherhood any more

  // Updates the player's entry after they have changed their name and nation.
  void renameMember(std::string_view name, std::string_view nation);

  // Reduces the borrowed army to what the player's own camp allows.
  void checkBroArmy();

 private:
  float lvProcess(const XSONObject& side) const;
  bool hasRole(std::string_view id, std::string_view role) const;
  int64_t worthOf(const XSONObject& gift) const;
  void created(BSONObject answer);
  void found(BSONObject answer);
  void searched(BSONObject answer);
  void asked();
  void donated(BSONObject answer);
  void updateApplicantBadge();

  XSONObject joinList_;
  std::set<std::string, std::less<>> applied_;  // ids of brotherhoods, since the game started
};

}  // namespace game
