#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/random.h"
#include "server/sample/make.h"

namespace game::server {

class Account;
class World;

// One price, of one of a brotherhood's stocks. Those of a purchase are taken all or not at all; then it is
// refused.
struct Price {
  XSONObject stock;
  int64_t amount;
};
void pay(std::initializer_list<Price> prices);

// The brotherhoods: who leads them and what they own. Each is kept as its members see it, but for the tables
// that all share.
class Brotherhoods {
 public:
  explicit Brotherhoods(World& world);

  XSONObject all() const { return all_; }  // by ubid
  XSONObject of(std::string_view ubid) const { return all_[ubid]; }
  std::string ubidOf(const std::string& uuid) const;  // empty without a brotherhood

  // {brotherhoodName, brotherhoodIcon, brotherhoodNation} of somebody's brotherhood; no node without one.
  XSONObject badgeOf(const std::string& uuid) const;
  static XSONObject badge(const XSONObject& brotherhood);
  static std::string presidentOf(const XSONObject& brotherhood);      // his uuid
  std::vector<Account*> people(const XSONObject& brotherhood) const;  // its members but for computer players

  XSONObject tables() const { return tables_; }  // that all of them share

  // As a heartbeat updates it, and with the tables, as a member's tree begins with it.
  XSONObject current(std::string_view ubid) const;
  XSONObject whole(std::string_view ubid) const;

  // The founder leads it.
  XSONObject found(const XSONObject& badge, const std::string& text, const std::string& founder);
  void join(const XSONObject& brotherhood, const std::string& uuid);
  void lead(XSONObject brotherhood, const std::string& uuid);  // a member becomes its president
  void leave(const std::string& uuid);                         // with the last member goes the brotherhood

  void renamed(const std::string& uuid);                                // he may have another nation, too
  void apply(const XSONObject& brotherhood, const std::string& uuid);   // to be accepted by its officers
  void accept(const XSONObject& brotherhood, const std::string& uuid);  // refused when it is full

  // What its members read there: who attacked one of them, and who borrowed how many units.
  void want(const XSONObject& brotherhood, const XSONObject& defenseReport, const std::string& defender);
  void noteLoan(const XSONObject& brotherhood, const std::string& member, const std::string& unitType,
                int64_t amount);

  static int64_t countPopulation(const XSONObject& brotherhood);  // of its army; the barrack shows it

  int64_t gloryMedals(const XSONObject& brotherhood) const;  // of all members
  Points byHonour() const;                                   // by ubid, the most honoured first

  void contribute(XSONObject brotherhood, const std::string& uuid, int64_t points);

 private:
  void create();
  XSONObject newBrotherhood() const;
  std::string ubidWith(const std::string& member) const;
  bool isLost(const std::string& uuid) const;  // his account is gone
  void findLeader(const XSONObject& brotherhood);
  void sendApplicants();
  std::string seeker(engine::Random& chance) const;  // a computer player who would join another brotherhood

  World& world_;
  XSONObject all_, tables_;
};

}  // namespace game::server
