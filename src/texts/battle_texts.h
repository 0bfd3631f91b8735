#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Texts about the player's battles: the running one, opponents, campaigns and reports. Coloured texts are
// made for paper backgrounds.
class BattleTexts : public GameModule {
 public:
  bool isMatchBattling() const;
  float getMatchBattlingProcess() const;  // 0 begun .. 1 over
  std::string getMatchBattlingCountdownText() const;

  // The honour that a victory would win and a defeat would lose.
  std::string getOppHonorEstimateText(const XSONObject& opponent) const;
  // The loot, and the bonus that the player's honour adds: 1,200 + 50. Loot from a nation at war is
  // increased, and red.
  static std::string getLootText(int64_t taken, std::optional<int64_t> reward, bool isAtWar = false);

  // Texts of a campaign, which is a battle against a computer player's army.
  std::string getCampaignTitle(const XSONObject& campaign) const { return ofCampaign(campaign, "Name"); }
  std::string getCampaignDesc(const XSONObject& campaign) const { return ofCampaign(campaign, "Desc"); }
  std::string getCampaignTime(const XSONObject& campaign) const;
  std::string getCampaignTimesDesc() const;  // fought and allowed today: 2 / 10

  // The name of the "attacker" or "defender" of a report. A computer player may have a name for this battle
  // alone.
  std::string getFighter(const XSONObject& report, const std::string& side) const;
  // A sentence that tells who won; empty for a mode without such a text. getAttackNews has no colours, so it
  // fits any background.
  std::string getAttackNews(const XSONObject& report) const;
  std::string getAttackReportMsg(const XSONObject& report) const;
  std::string getDefenseReportMsg(const XSONObject& report) const;

 private:
  std::string ofCampaign(const XSONObject& campaign, std::string_view what) const;
  std::string result(const XSONObject& report, std::string_view side, bool won, std::string_view name) const;
};

}  // namespace game
