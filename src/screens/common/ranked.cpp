#include "screens/common/ranked.h"

namespace game {

RankShown rankedPlayer(const XSONObject& row, int64_t place) {
  const auto brotherhood = row["brotherhood"];
  const bool isMember = brotherhood.exists();
  return {.place = place,
          .nation = row["nation"].str(),
          .name = row["username"].str(),
          .brotherhood = isMember ? brotherhood["brotherhoodName"].str() : "- -",
          .brotherhoodIcon = isMember ? brotherhood["brotherhoodIcon"].str() : ""};
}

RankShown rankedBrotherhood(const XSONObject& row, int64_t place) {
  return {.place = place,
          .nation = row["brotherhoodNation"].str(),
          .icon = row["brotherhoodIcon"].str(),
          .name = row["brotherhoodName"].str()};
}

}  // namespace game
