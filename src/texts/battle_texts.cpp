#include "texts/battle_texts.h"

#include "data/database.h"
#include "data/numbers.h"
#include "data/times.h"
#include "data/typed_text.h"
#include "engine/markup.h"
#include "rules/attack.h"
#include "rules/campaigns.h"

namespace game {
namespace {

std::string inColour(bool won, std::string_view name) { return won ? getGreenText(name) : getRedText(name); }

}  // namespace

bool BattleTexts::isMatchBattling() const { return i->d->db["battles"]["matchBattling"].b(); }

float BattleTexts::getMatchBattlingProcess() const {
  const auto battles = i->d->db["battles"];
  const auto left = battles["matchBattlingUntil"].n() - i->d->serverTime,
             all = battles["matchBattlingTime"].n();
  return left < 0 || all == 0 ? 1 : 1 - float(left) / float(all);
}

std::string BattleTexts::getMatchBattlingCountdownText() const {
  return getCountdownText(i->d->db["battles"]["matchBattlingUntil"].n() - i->d->serverTime);
}

std::string BattleTexts::getOppHonorEstimateText(const XSONObject& opponent) const {
  const auto honor = i->attack->getBattleHonorInfo(opponent);
  return text("HonorEstimate", {std::to_string(honor.attackWin), std::to_string(honor.attackLose)});
}

std::string BattleTexts::getLootText(int64_t taken, std::optional<int64_t> reward, bool isAtWar) {
  const auto number = getNumberText(taken);
  return (isAtWar ? getRedText(number) : number) +
         (reward ? " + " + getGreenText(getNumberText(*reward)) : "");
}

std::string BattleTexts::ofCampaign(const XSONObject& campaign, std::string_view what) const {
  return text(campaign["battleID"].str() + std::string(what));
}

// Formats times such as "1200BC".
std::string BattleTexts::getCampaignTime(const XSONObject& campaign) const {
  const auto time = campaign["battleTime"].str();
  for (const std::string era : {"AD", "BC"})
    if (const auto at = time.find(era); at != time.npos) return text("Date" + era, {time.substr(0, at)});
  return time;
}

std::string BattleTexts::getCampaignTimesDesc() const {
  return std::to_string(i->d->db["battles"]["aiBattleCount"].n(0)) + " / " +
         std::to_string(i->campaigns->getCampaignsADay());
}

std::string BattleTexts::result(const XSONObject& report, std::string_view side, bool won,
                                std::string_view name) const {
  struct Kind {
    std::string_view mode, key;
  };
  constexpr Kind kinds[] = {{"normal", "Normal"},
                            {"target", "Normal"},
                            {"campaign", "Campaign"},
                            {"broWar", "BroWar"},
                            {"arena", "Arena"}};
  const auto* kind = std::ranges::find(kinds, report["mode"].str(""), &Kind::mode);
  if (kind == std::end(kinds)) return "";
  const auto key = std::string(kind->key) + std::string(side) + (won ? "Won" : "Defeated");
  return text(key, {std::string(name)});
}

std::string BattleTexts::getFighter(const XSONObject& report, const std::string& side) const {
  const auto player = report[side + "PlayerInfo"];
  const bool isNamedHere = player.exists() && player.HasField("battleID");
  const auto name = isNamedHere ? player["battleID"].str() : report[side + "Name"].str("");
  const bool isCampaign = report["mode"].str("") == "campaign" && side == "defender";
  return isCampaign && hasText(name + "Name") ? text(name + "Name") : engine::literal(name);
}

std::string BattleTexts::getAttackNews(const XSONObject& report) const {
  return result(report, "Atk", report["stars"].n(0) > 0, getFighter(report, "defender"));
}

std::string BattleTexts::getAttackReportMsg(const XSONObject& report) const {
  if (report["mode"].str("") == "spyMarch") return text("SpyMarchFinished");
  const bool won = report["stars"].n(0) > 0;
  return result(report, "Atk", won, inColour(won, getFighter(report, "defender")));
}

std::string BattleTexts::getDefenseReportMsg(const XSONObject& report) const {
  const bool won = report["stars"].n(0) < 1;
  return result(report, "Defense", won, inColour(won, getFighter(report, "attacker")));
}

}  // namespace game
