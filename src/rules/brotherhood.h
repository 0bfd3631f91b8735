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

// The brotherhood that the player belongs to: its members and their ranks, the ways in and out, what he gives
// to it, and how it blesses its members. The section "brotherhood" is common property: rules change it at
// once for the eye, and the server tells it anew with each heartbeat.
class Brotherhood : public GameModule {
 public:
  Brotherhood();

  bool isPlayerInBrotherhood() const { return !getUBID().empty(); }
  std::string getUBID() const;
  int64_t getBrotherhoodLv() const { return getStock("lv"); }
  float getBrotherhoodLvProcess() const;  // 0 to 1 on the way to the next one; full from level 100 on
  int64_t getOppBrotherhoodLv() const;    // of the enemy
  float getOppBrotherhoodLvProcess() const;
  // Of "money", "material", "timeSand" and "civilizationRes"; 0 for who has no brotherhood.
  int64_t getStock(std::string_view name) const;

  // Members are known by their ids. No node for nobody.
  XSONObject member(std::string_view id) const;
  bool isPresident() const;
  bool isOfficer() const;
  bool isPresident(std::string_view id) const { return hasRole(id, "president"); }
  bool isOfficer(std::string_view id) const { return hasRole(id, "officer"); }
  // The president first, then those who have given most; or who have won most in the war.
  std::vector<XSONObject> getBrotherhoodMemberList() const;
  std::vector<XSONObject> getProBrotherhoodMemberList() const;
  std::vector<XSONObject> getOppBrotherhoodMemberList() const;  // of the enemy

  // Ways in. What the server found last is a list of brotherhoods; no node before its first answer.
  void brotherhoodGetList();
  void brotherhoodSearch(std::string_view name);
  const XSONObject& joinList() const { return joinList_; }
  void applyBrotherhood(std::string_view ubid);
  bool hasApplied(std::string_view ubid) const { return applied_.contains(ubid); }
  int64_t getBrotherhoodCreatePrice() const;  // in material
  // Paid when the command leaves, and back when the name is taken.
  bool createBrotherhood(std::string_view name, std::string_view icon, std::string_view desc);

  void quitBrotherhood();
  bool announce(std::string_view words);  // the president's

  // A gift: amounts by id, in "resource", "scroll", "compoundScroll" and "item". What the player has not,
  // stays away alone. It brings him coins of the brotherhood and mission points as soon as the server has
  // agreed, and `gains` at once. False when nothing is left to give.
  bool donateToBrotherhood(const XSONObject& wanted, const Entries& gains = {});

  // The next level of a blessing, "1" to "13".
  struct Blessing {
    std::string_view resource;  // that it takes beside time sand; empty for none
    int64_t price, timeSand, brotherhoodLv;
    bool resCheck, timeSandCheck, lvCheck, isMaxLv;
    bool isPossible() const { return resCheck && timeSandCheck && lvCheck && !isMaxLv; }
  };
  Blessing getBlessing(std::string_view index) const;
  bool broUpgradeBuff(std::string_view index);  // the president's

  // The server has sent the section anew. Some of its tables come only with the first.
  void replaceBroData(XSONObject section);
  // The same from the answer to a command. While another one is on its way, the server had not heard of that
  // yet, and the next heartbeat brings all.
  void takeAnswer(const BSONObject& answer);
  void forgetBrotherhood();  // the player has none any more

  // The player takes another name and nation.
  void renameMember(std::string_view name, std::string_view nation);

  // The army that the player borrowed may not be larger than his own camp allows.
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
  void tellApplicants();

  XSONObject joinList_;
  std::set<std::string, std::less<>> applied_;  // to brotherhoods, in this run
};

}  // namespace game
