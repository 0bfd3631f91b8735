#include "screens/common/ranked.h"

#include "data/database.h"
#include "data/lng_manager.h"
#include "game/hubs.h"

namespace game {

RankShown rankedPlayer(const XSONObject& row, int64_t place) {
  const auto brotherhood = row["brotherhood"];
  const bool isMember = brotherhood.exists();
  const auto name = row["username"].str("");
  return {.place = place,
          .own = name == hubs().i->d->username,
          .name = name,
          .nation = row["nation"].str(""),
          .brotherhood = isMember ? brotherhood["brotherhoodName"].str("") : "",
          .brotherhoodIcon = isMember ? brotherhood["brotherhoodIcon"].str("") : ""};
}

RankShown rankedBrotherhood(const XSONObject& row, int64_t place) {
  const auto name = row["brotherhoodName"].str("");
  return {.place = place,
          .own = !name.empty() && name == hubs().i->d->db["brotherhood"]["brotherhoodName"].str(""),
          .icon = row["brotherhoodIcon"].str(""),
          .name = name,
          .nation = row["brotherhoodNation"].str("")};
}

RankShown rankedNation(const std::string& code, int64_t place) {
  return {.place = place,
          .own = code == hubs().i->d->db["playerInfo"]["nation"].str(),
          .icon = code,
          .name = code.empty() ? "" : hubs().i->lng->getLocalizedText(code)};
}

}  // namespace game
