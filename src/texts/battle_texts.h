#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// How the player's battles read: one that runs, whom he may attack, campaigns and reports. What stands in
// colour stands on paper.
class BattleTexts : public GameModule {
 public:
  bool isMatchBattling() const;
  float getMatchBattlingProcess() const;  // 0 begun .. 1 over
  std::string getMatchBattlingCountdownText() const;

  // What a victory and a defeat would change.
  std::string getOppHonorEstimateText(const XSONObject& opponent) const;
  // Taken from the opponent, and what the player's honour adds: 1,200 + 50. From a nation at war it is more,
  // and red.
  static std::string getLootText(int64_t taken, std::optional<int64_t> reward, bool isAtWar = false);

  // A computer player's army.
  std::string getCampaignTitle(const XSONObject& campaign) const { return ofCampaign(campaign, "Name"); }
  std::string getCampaignDesc(const XSONObject& campaign) const { return ofCampaign(campaign, "Desc"); }
  std::string getCampaignTime(const XSONObject& campaign) const;
  std::string getCampaignTimesDesc() const;  // 2 / 10

  // Who fought at a side of it, "attacker" or "defender". A computer player may have a name for this battle
  // alone.
  std::string getFighter(const XSONObject& report, const std::string& side) const;
  // Who won, in a sentence; empty for what is no battle. The news of an attack stand on any ground.
  std::string getAttackNews(const XSONObject& report) const;
  std::string getAttackReportMsg(const XSONObject& report) const;
  std::string getDefenseReportMsg(const XSONObject& report) const;

 private:
  std::string ofCampaign(const XSONObject& campaign, std::string_view what) const;
  std::string result(const XSONObject& report, std::string_view side, bool won, std::string_view name) const;
};

}  // namespace game
