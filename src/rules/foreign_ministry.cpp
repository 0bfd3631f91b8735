#include "rules/foreign_ministry.h"

#include <algorithm>
#include <cmath>

#include "data/database.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "rules/bro_war.h"
#include "rules/brotherhood.h"
#include "rules/ledger.h"

namespace game {
namespace {

std::string pathOf(std::string_view member, std::string_view role) {
  return "brotherhood.members." + std::string(member) + "." + std::string(role);
}

}  // namespace

XSONObject ForeignMinistry::brotherhood() const { return i->d->db["brotherhood"]; }

bool ForeignMinistry::order(std::string_view command, std::string_view parameter, std::string_view id,
                            Entries changes) {
  return i->ledger->order({.command = command,
                           .parameter = BSONObject::obj({{parameter, id}}),
                           .entries = std::move(changes),
                           .refusedText = "BroTooLate"});
}

bool ForeignMinistry::acceptMember(std::string_view applicant) {
  auto applicants = brotherhood()["applicants"];
  if (!i->brotherhood->isOfficer() || !applicants.HasField(applicant)) return false;
  if (brotherhood()["currentMember"].n() >= brotherhood()["maxMember"].n()) {
    u->say("BroNoVacancy", Tone::bad);
    return false;
  }
  if (!order("acceptMember", "applicantID", applicant, {{"brotherhood.currentMember", 1}})) return false;
  applicants.RemoveField(applicant);
  return true;
}

bool ForeignMinistry::declineMember(std::string_view applicant) {
  auto applicants = brotherhood()["applicants"];
  if (!i->brotherhood->isOfficer() || !applicants.HasField(applicant) ||
      !order("declineMember", "applicantID", applicant))
    return false;
  applicants.RemoveField(applicant);
  return true;
}

bool ForeignMinistry::kickMember(std::string_view member) {
  if (!i->brotherhood->isOfficer() || !i->brotherhood->member(member).exists() ||
      !order("kickMember", "memberID", member))
    return false;
  brotherhood()["members"].RemoveField(member);
  return true;
}

bool ForeignMinistry::promoteOfficer(std::string_view member) {
  if (!i->brotherhood->isPresident() || !i->brotherhood->member(member).exists()) return false;
  if (!i->brotherhood->isOfficer(member))
    return order("promoteOfficer", "promoteID", member, {{pathOf(member, "officer"), 1}});
  if (!order("promoteOfficer", "promoteID", member,
             {{pathOf(i->d->uuid, "president"), -1}, {pathOf(member, "president"), 1}}))
    return false;
  brotherhood().SetField("president", i->brotherhood->member(member)["memberName"].str());
  return true;
}

bool ForeignMinistry::demoteOfficer(std::string_view member) {
  return i->brotherhood->isPresident() && i->brotherhood->isOfficer(member) &&
         order("demoteOfficer", "demoteID", member, {{pathOf(member, "officer"), -1}});
}

// Officers can manage only plain members and themselves.
bool ForeignMinistry::mayManage(std::string_view member) const {
  const auto& own = *i->brotherhood;
  return member == i->d->uuid || own.isPresident() ||
         (own.isOfficer() && !own.isPresident(member) && !own.isOfficer(member));
}

void ForeignMinistry::manage(std::string_view member) {
  if (i->broWar->isBrotherhoodInWar()) return u->say("BroManageWait", Tone::bad);
  target_ = member;
  u->openOver("broManageUI");
}

bool ForeignMinistry::canVote() const { return brotherhood()["voting"].b(false); }
bool ForeignMinistry::checkCandidate() const { return brotherhood()["nominated"].b(false); }

bool ForeignMinistry::donateToBrotherhood(std::string_view type, int64_t objID, int64_t amount) {
  struct Kind {
    std::string_view type;
    bool isNumbered;
    int64_t value;
  };
  constexpr Kind kinds[] = {{"money", false, 1},
                            {"material", false, 1},
                            {"timeSand", false, 10},
                            {"scroll", true, 100},
                            {"item", true, 100}};
  constexpr int64_t valueOfOne = 200;  // worth of a gift per point of experience and brotherhood level
  const auto* kind = std::ranges::find(kinds, type, &Kind::type);
  const auto lv = i->brotherhood->getBrotherhoodLv();
  if (kind == std::end(kinds) || lv < 1) return false;
  const auto name = std::string(type) + (kind->isNumbered ? std::to_string(objID) : "");
  return i->brotherhood->donateToBrotherhood(
      XSONObject::obj({{kind->isNumbered ? type : "resource", XSONObject::obj({{name, amount}})}}),
      {{"playerInfo.prestige", amount * kind->value / (lv * valueOfOne)}});
}

bool ForeignMinistry::isOver(const XSONObject& until) const {
  return until.n(0) != 0 && i->d->serverTime >= until.n();
}

void ForeignMinistry::upgradeBarrack() {
  auto own = brotherhood();
  const auto next = own["Barrack"]["lv" + std::to_string(own["barrackLv"].n() + 1)];
  if (!next.exists() || own["lv"].n() < next["unlockBrotherhoodLv"].n() ||
      own["money"].n() < next["buildMaterial"].n())
    return;
  own["money"].IncNumber(-next["buildMaterial"].n());
  own.SetField("barrackUpgrading", true);
  own.SetField("barrackUpgradeUntil", i->d->serverTime + next["buildTime"].n() * secondMs);
}

void ForeignMinistry::checkBarrackUpgrade() {
  auto own = brotherhood();
  if (!isOver(own["barrackUpgradeUntil"])) return;
  own["barrackLv"].IncNumber(1);
  own.SetField("barrackUpgrading", false);
  own.SetField("barrackUpgradeUntil", 0);
  auto unlocked =
      own["Units"][own["Barrack"]["lv" + std::to_string(own["barrackLv"].n())]["unlockUnit"].str()];
  unlocked.SetField("unlock", true);
  auto unit = own["units"][unlocked["unitType"].str()];
  for (const char* attribute : {"atk", "health"}) unit[attribute].IncNumber(unlocked[attribute].n());
  const auto price = truncated(float(unit["atk"].n()) + float(unit["health"].n()) / 2.76f);
  unit.SetField("price", price);
  unit.SetField("trainTime", truncated(std::pow(float(price), 0.556f) * 2.3f));
}

bool ForeignMinistry::train(std::string_view unitType, int64_t amount) {
  auto own = brotherhood();
  const auto unit = own["units"][unitType];
  const auto cost = multiplied(unit["price"].n(), amount);
  if (own["barrackTraining"].b(false) || amount < 1 || own["money"].n() < cost) return false;
  own["money"].IncNumber(-cost);
  own.SetField("barrackTraining", true);
  own.SetField("barrackTrainType", unitType);
  own.SetField("barrackTrainAmount", amount);
  // The clock counts milliseconds, `trainTime` seconds. They are meant to be added without a conversion.
  own.SetField("barrackTrainFinish", i->d->serverTime + amount * unit["trainTime"].n());
  i->d->syncLocalDB();
  return true;
}

bool ForeignMinistry::checkTraining() {
  auto own = brotherhood();
  if (!isOver(own["barrackTrainFinish"])) return false;
  own["units"][own["barrackTrainType"].str()]["own"].IncNumber(own["barrackTrainAmount"].n());
  own.SetField("barrackTraining", false);
  own.SetField("barrackTrainFinish", 0);
  i->d->syncLocalDB();
  return true;
}

}  // namespace game
