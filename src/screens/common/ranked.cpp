#include "screens/common/ranked.h"

#include "data/database.h"
#include "game/hubs.h"

namespace game {

RankShown rankedPlayer(const XSONObject& row, int64_t place) {
  const auto brotherhood = row["brotherhood"];
  const bool isMember = brotherhood.exists();
  return {.place = place,
          .own = row["username"].str() == hubs().i->d->username,
          .nation = row["nation"].str(),
          .name = row["username"].str(),
          .brotherhood = isMember ? brotherhood["brotherhoodName"].str() : "- -",
          .brotherhoodIcon = isMember ? brotherhood["brotherhoodIcon"].str() : ""};
}

RankShown rankedBrotherhood(const XSONObject& row, int64_t place) {
  return {.place = place,
          .own = row["brotherhoodName"].str() == hubs().i->d->db["brotherhood"]["brotherhoodName"].str(""),
          .nation = row["brotherhoodNation"].str(),
          .icon = row["brotherhoodIcon"].str(),
          .name = row["brotherhoodName"].str()};
}

}  // namespace game
