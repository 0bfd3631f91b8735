#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/random.h"
#include "server/sample/make.h"

namespace game::server {

class Account;
class World;

// An amount of one of a brotherhood's stocks. `pay` takes all prices of a purchase, or refuses it and takes
// none.
struct Price {
  XSONObject stock;
  int64_t amount;
};
void pay(std::initializer_list<Price> prices);

// The brotherhoods with their members and belongings. Each is stored as its members see it, but without the
// tables that all brotherhoods share.
class Brotherhoods {
 public:
  explicit Brotherhoods(World& world);

  XSONObject all() const { return all_; }  // by ubid
  XSONObject of(std::string_view ubid) const { return all_[ubid]; }
  std::string ubidOf(const std::string& uuid) const;  // empty without a brotherhood

  // {brotherhoodName, brotherhoodIcon, brotherhoodNation} of a player's brotherhood; no node without one.
  XSONObject badgeOf(const std::string& uuid) const;
  static XSONObject badge(const XSONObject& brotherhood);
  static std::string presidentOf(const XSONObject& brotherhood);      // uuid of the president
  std::vector<Account*> people(const XSONObject& brotherhood) const;  // its human members

  XSONObject tables() const { return tables_; }  // shared by all brotherhoods

  // A brotherhood as heartbeats send it; `whole` adds the shared tables, which a client needs once.
  XSONObject current(std::string_view ubid) const;
  XSONObject whole(std::string_view ubid) const;

  // Creates a brotherhood that is led by its founder.
  XSONObject found(const XSONObject& badge, const std::string& text, const std::string& founder);
  void join(const XSONObject& brotherhood, const std::string& uuid);
  void lead(XSONObject brotherhood, const std::string& uuid);  // a member becomes its president
  void leave(const std::string& uuid);                         // a brotherhood without members ends

  void renamed(const std::string& uuid);                                // the nation may be another, too
  void apply(const XSONObject& brotherhood, const std::string& uuid);   // to be accepted by its officers
  void accept(const XSONObject& brotherhood, const std::string& uuid);  // refused when it is full

  // Adds to the lists that the members read: who attacked one of them, and who borrowed how many units.
  void want(const XSONObject& brotherhood, const XSONObject& defenseReport, const std::string& defender);
  void noteLoan(const XSONObject& brotherhood, const std::string& member, const std::string& unitType,
                int64_t amount);

  static int64_t countPopulation(const XSONObject& brotherhood);  // of its army; also updates the barrack

  int64_t gloryMedals(const XSONObject& brotherhood) const;  // of all members
  Points byHonour() const;                                   // by ubid, the most honoured first

  void contribute(XSONObject brotherhood, const std::string& uuid, int64_t points);

 private:
  void create();
  XSONObject newBrotherhood() const;
  std::string ubidWith(const std::string& member) const;
  bool isLost(const std::string& uuid) const;  // neither an account nor a computer player
  void findLeader(const XSONObject& brotherhood);
  void sendApplicants();
  std::string pickApplicant(
      engine::Random& chance) const;  // a computer player who would join another brotherhood

  World& world_;
  XSONObject all_, tables_;
};

}  // namespace game::server
