#include "texts/brotherhood_texts.h"

#include "data/database.h"
#include "data/row_of.h"
#include "rules/brotherhood.h"

namespace game {
namespace {

enum class Rank : uint8_t { member, officer, leader };

Rank rankOf(const XSONObject& member) {
  if (!member.exists()) return Rank::member;
  const auto president = member["president"].n(0);
  if (president == 1) return Rank::leader;
  return president == 0 && member["officer"].n(0) == 1 ? Rank::officer : Rank::member;
}

constexpr int64_t mostTimes = 30;  // for each level of a scroll
std::string usedOf(int lv) { return "lv" + std::to_string(lv) + "Used"; }

}  // namespace

std::string BrotherhoodTexts::getBroMemberTitle(std::string_view uuid) const {
  return getMemberTitle(i->brotherhood->member(uuid));
}

std::string BrotherhoodTexts::getMemberTitle(const XSONObject& member) const {
  constexpr std::pair<Rank, const char*> titles[] = {
      {Rank::member, "BroMember"}, {Rank::officer, "BroOfficer"}, {Rank::leader, "BroLeader"}};
  return text(rowOf(titles, rankOf(member)));
}

std::string BrotherhoodTexts::getMemberSign(const XSONObject& member) {
  constexpr std::pair<Rank, const char*> signs[] = {
      {Rank::member, "none"}, {Rank::officer, "defend"}, {Rank::leader, "crown"}};
  return rowOf(signs, rankOf(member));
}

XSONObject BrotherhoodTexts::inStore(const InventoryKind& kind, std::string_view id) const {
  return i->d->db["brotherhood"][kind.section][id];
}

std::string BrotherhoodTexts::getBroScrollActiveTimes(const InventoryKind& kind, std::string_view id,
                                                      int lv) const {
  if (!kind.hasLevels() || !i->d->db[kind.table][id].exists()) return "0/0";
  return std::to_string(inStore(kind, id)[usedOf(lv)].n()) + "/" + std::to_string(mostTimes);
}

bool BrotherhoodTexts::getBroScrollActiveTimesCheck(const InventoryKind& kind, std::string_view id,
                                                    int lv) const {
  return !kind.hasLevels() || inStore(kind, id)[usedOf(lv)].n() < mostTimes;
}

bool BrotherhoodTexts::getBroScrollActiveStorageCheck(const InventoryKind& kind, std::string_view id,
                                                      int lv) const {
  return kind.hasLevels() && inStore(kind, id)[kind.countOf(lv)].n() >= 1;
}

std::string BrotherhoodTexts::getBroScrollActiveMaxTimes() const {
  return text("ActivateMaxHint", {"5", std::to_string(mostTimes)});
}

}  // namespace game
