#include "server/ready/complete_player.h"

#include "battle/battle_result.h"
#include "data/building_kinds.h"
#include "data/member_at.h"

namespace game::server {

void completePlayer(const XSONObject& player, const XSONObject& buildings) {
  constexpr std::string_view untold[] = {"battles.maxAtkTimes", "playerInfo.rts.maxPopulation"};
  enforceStrategies(player);
  player["playerInfo"].SetField("palaceLv", player["buildings"]["palaceLv"].n());
  for (const auto& kind : buildingKinds)
    for (const auto& gift : kind.gifts)
      if (std::ranges::find(untold, gift.member) != std::end(untold))
        memberAt(player, gift.member).SetNumber(giftOf(player, buildings, kind, gift));
}

void honorFirstBattle(const XSONObject& player, int64_t battlesBefore) {
  const auto battles = player["battles"];
  if (battlesBefore == 0 && battles["battleCount"].n() > 0)
    battles["gloryMedals"].IncNumber(firstBattleHonor);
}

void enforceStrategies(const XSONObject& player) {
  for (const auto& [name, strategy] : player["strategies"]) strategy["valid"].SetNumber(1);
}

}  // namespace game::server
