#include "texts/council_texts.h"

#include <algorithm>
#include <iomanip>
#include <sstream>

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "data/typed_text.h"
#include "rules/buff_manager.h"
#include "rules/council.h"
#include "rules/missions.h"

namespace game {
namespace {

std::string exactPercent(float part) {
  std::ostringstream text;
  text << std::fixed << std::setprecision(1) << part * 100 << "%";
  return text.str();
}
std::string percent(float part) { return std::to_string(rounded(part * 100)) + "%"; }

}  // namespace

std::string CouncilTexts::getCouncilElectionCountdown() const {
  return getReadableCountdownText(*i->lng, i->d->db["councils"]["nextElection"].n() - i->d->serverTime);
}

std::string CouncilTexts::getCouncilRespectCountdown() const {
  return getCountdownText(i->d->db["playerInfo"]["councilTributeUntil"].n(0) - i->d->serverTime);
}

std::string CouncilTexts::getCouncilPolicyRequireType(int index) const {
  return text(i->council->getCouncilPolicyRequireType(index) == 1 ? "NeedRespect" : "NeedCivilization");
}

std::string CouncilTexts::getCouncilTotalShopBuff() const {
  return std::to_string(i->d->db["councils"]["current"]["shopBuff"].n()) + "%";
}

std::string CouncilTexts::getCouncilTotalWWBuff() const {
  const auto policies = i->council->getCouncilPolicies();
  const auto& active = policies["activeBuffPolicy"].str();
  return active.empty() ? "0%" : std::to_string(policies[active]["funcNum"].n()) + "%";
}

std::string CouncilTexts::getCouncilPolicyDesc(int index) const {
  const bool isLess = index == 2 || index == 16, isTotal = i->council->getCouncilPolicyRequireNr(index) == 1;
  const auto* const detail = Council::isMission(index) ? "PolicyDescAdd"
                             : isTotal                 ? "BuffInTotal"
                             : isLess                  ? "Reduce"
                                                       : "PolicyBuff";
  const auto share = getGreenText(std::to_string(i->council->getCouncilPolicyFuncNum(index)) + "%");
  const auto desc = text(detail, {text("policy" + std::to_string(index) + "Desc"), share});
  return text("AllPlayers", {desc, getGreenText(text("Shop50Bonus"))});
}

std::string CouncilTexts::getCouncilWWBuff() const { return exactPercent(i->bm->getWorldWarBuff()); }
std::string CouncilTexts::getCouncilWWMatchBuff() const {
  return exactPercent(i->bm->getWorldWarMatchBuff());
}
std::string CouncilTexts::getCouncilTSTrainBuff() const { return percent(i->bm->getTrainTimeFactor()); }
std::string CouncilTexts::getCouncilCasinoBuff() const { return percent(i->bm->getBetPolicyBonus()); }

std::string CouncilTexts::getCouncilWWBuffDesc() const { return text("CouncilWWBuff", {getCouncilWWBuff()}); }
std::string CouncilTexts::getCouncilWWMatchBuffDesc() const {
  return text("CouncilWWBuff", {getCouncilWWMatchBuff()});
}
std::string CouncilTexts::getCouncilTSTrainBuffDesc() const {
  return text("CouncilTSBuff", {getCouncilTSTrainBuff()});
}
std::string CouncilTexts::getCouncilCasinoBuffDesc() const {
  return text("CasinoBuff", {getCouncilCasinoBuff()});
}

std::string CouncilTexts::getMissionTitle(int index) const {
  constexpr std::string_view tiers[] = {"MissionBronze", "MissionSilver", "MissionGold", "MissionDiamond",
                                        "MissionLegend"};
  const auto* kind = std::ranges::find(Missions::kinds, index, &Missions::Kind::policy);
  const auto name = kind == Missions::kinds.end() ? std::string() : text(kind->name);
  const auto runs = i->council->getCouncilPolicyFuncNum(index);
  if (runs < 1) return name;
  const auto tier = text(tiers[std::min<int64_t>(runs, std::size(tiers)) - 1]);
  return text("MissionOfTier", {getLightRedText(tier), name});
}

std::string CouncilTexts::getMissionDesc(int index) const {
  return text(index == Missions::kinds[0].policy ? "SoloMissionDesc" : "BroMissionDesc");
}

std::string CouncilTexts::getMissionCountdown(int index) const {
  return getCountdownText(i->council->getCouncilPolicyEndTime(index) - i->d->serverTime);
}

}  // namespace game
