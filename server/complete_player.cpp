#include "server/city_gifts.h"

#include "data/building_kinds.h"
#include "data/member_at.h"

namespace game::server {

void followBuildings(const XSONObject& player, const XSONObject& table) {
  constexpr std::string_view untold[] = {"battles.maxAtkTimes", "playerInfo.rts.maxPopulation"};
  player["playerInfo"].SetField("palaceLv", player["buildings"]["palaceLv"].n());
  for (const auto& kind : buildingKinds)
    for (const auto& gift : kind.gifts)
      if (std::ranges::find(untold, gift.member) != std::end(untold))
        memberAt(player, gift.member).SetNumber(giftOf(player, table, kind, gift));
}

}  // namespace game::server
