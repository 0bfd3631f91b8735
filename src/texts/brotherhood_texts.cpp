#include "texts/brotherhood_texts.h"

#include "data/database.h"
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

}  // namespace

std::string BrotherhoodTexts::getBroMemberTitle(std::string_view uuid) const {
  return getMemberTitle(i->brotherhood->member(uuid));
}

std::string BrotherhoodTexts::getMemberTitle(const XSONObject& member) const {
  constexpr const char* titles[] = {"BroMember", "BroOfficer", "BroLeader"};
  return text(titles[size_t(rankOf(member))]);
}

std::string BrotherhoodTexts::getMemberSign(const XSONObject& member) {
  constexpr const char* signs[] = {"none", "defend", "crown"};
  return signs[size_t(rankOf(member))];
}

std::string BrotherhoodTexts::getBroScrollActiveTimes(std::string_view section, std::string_view id,
                                                      int lv) const {
  const auto used = i->d->db["brotherhood"][section][id]["lv" + std::to_string(lv) + "Used"].n();
  return std::to_string(used) + "/30";
}

}  // namespace game
