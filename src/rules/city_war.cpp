#include "rules/city_war.h"

#include <algorithm>

#include "data/database.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "rules/brotherhood.h"
#include "rules/buff_manager.h"
#include "rules/cities.h"
#include "rules/city_lists.h"
#include "rules/rewards.h"
#include "rules/sync.h"

namespace game {

XSONObject CityWar::settings() const { return i->d->db["gameSettings"]["worldWarSettings"]; }

XSONObject CityWar::specialCityList() const { return settings()["specialCityList"]; }

int64_t CityWar::getSpecialCityScore() const { return settings()["specialCityScore"].n(); }

int64_t CityWar::getCityAttackWindowMilli(std::string_view ucid) const {
  const auto name = isCityInSpecialList(ucid)
                        ? std::string("specialCityAttackWindow")
                        : "cityStar" + std::to_string(i->cities->land(ucid)["st"].n()) + "AttackWindow";
  return settings()[name].n() * secondMs;
}

bool CityWar::checkCityDeployTime(std::string_view ucid) const {
  const auto city = i->cities->live(ucid);
  if (!city.exists()) return false;
  const auto opens = city["pu2"].n(), now = i->d->serverTime;
  return opens <= now && now <= opens + getCityAttackWindowMilli(ucid);
}

int64_t CityWar::costOf(std::string_view ucid, float factor) const {
  const auto ratio = float(i->d->db["gameSettings"]["wwTSRatio"].n()) / 100;
  return std::max<int64_t>(0, rounded(float(i->cityLists->getCityDeploayDistance(ucid)) * ratio * factor));
}

int64_t CityWar::getCityDeployRawTS(std::string_view ucid) const { return costOf(ucid, 1); }

int64_t CityWar::getCityDeployTS(std::string_view ucid) const { return costOf(ucid, i->bm->getWWTSBuff()); }

bool CityWar::checkCityDeployTS(std::string_view ucid) const {
  return i->d->db["playerInfo"]["timeSand"]["curPoints"].n() >= getCityDeployTS(ucid);
}

bool CityWar::checkCityDeployEligible() const { return i->brotherhood->isPlayerInBrotherhood(); }

bool CityWar::isCityDeployable(std::string_view ucid) const {
  return checkCityDeployTS(ucid) && checkCityDeployEligible() && checkCityDeployTime(ucid);
}

bool CityWar::isCityOwner(std::string_view ucid) const {
  const auto city = i->cities->live(ucid);
  if (!city.exists() || !city["ownerList3"].exists()) return false;
  for (const auto& [none, owner] : city["ownerList3"])
    if (owner.str() == i->d->uuid) return true;
  return false;
}

int CityWar::getCityDeployRank(std::string_view ucid) const {
  const auto city = i->cities->live(ucid);
  if (!city.exists() || !city["battleScore"].exists() || !city["battleScore"].HasField(i->d->uuid)) return 0;
  const auto own = city["battleScore"][i->d->uuid]["score"].n();
  int rank = 1;
  for (const auto& [uuid, entry] : city["battleScore"]) rank += entry["score"].n() > own;
  return rank;
}

XSONObject CityWar::lootOf(std::string_view ucid) const {
  const auto held = i->d->db["playerInfo"]["king"]["occupiedCitiesData"];
  return held.exists() ? held[ucid] : XSONObject();
}

int64_t CityWar::getOccupiedCityLootLeft(std::string_view ucid) const {
  const auto loot = lootOf(ucid);
  return loot.exists() ? loot["lootLeft"].n() : 0;
}

int64_t CityWar::getOccupiedCityLootCountdown(std::string_view ucid) const {
  const auto loot = lootOf(ucid);
  return loot.exists() ? loot["countdown"].n() - i->d->serverTime : 0;
}

void CityWar::occupiedCityLoot(std::string_view ucid) {
  if (getOccupiedCityLootLeft(ucid) < 1) return;
  const auto star = "star" + std::to_string(i->cities->land(ucid)["st"].n());
  const auto prizes = i->rewards->getKingAdvantageItem(star);
  const auto loot = lootOf(ucid);
  loot["lootLeft"].IncNumber(-1);
  loot["countdown"].SetNumber(i->d->serverTime + secondMs);
  i->rewards->claimRewards(prizes);
  i->sync->setKingData();
  i->d->syncLocalDB();
}

}  // namespace game
