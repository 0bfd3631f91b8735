#include "rules/city_war.h"

#include <algorithm>

#include "battle/army.h"
#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "net/remote_database_x.h"
#include "rules/attack.h"
#include "rules/brotherhood.h"
#include "rules/buff_manager.h"
#include "rules/chests.h"
#include "rules/cities.h"
#include "rules/city_lists.h"
#include "rules/ledger.h"
#include "rules/player_items.h"
#include "rules/rewards.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "rules/units.h"

namespace game {

CityWar::CityWar() { i->r->answers.onSuccess("uploadCityBattleDetailsCallback", this, &CityWar::deployed); }

XSONObject CityWar::settings() const { return i->d->db["gameSettings"]["worldWarSettings"]; }

std::string CityWar::starKeyOf(std::string_view ucid) const {
  return "cityStar" + std::to_string(i->cities->land(ucid)["st"].n());
}

XSONObject CityWar::specialCityList() const { return settings()["specialCityList"]; }

int64_t CityWar::getMostOwners(std::string_view ucid) const {
  return settings()[isCityInSpecialList(ucid) ? "specialMaxOwner" : starKeyOf(ucid) + "MaxOwner"].n();
}

XSONObject CityWar::getGarrison(std::string_view ucid) const {
  return settings()[starKeyOf(ucid) + "Defense"]["units"];
}

int64_t CityWar::getSpecialCityScore() const { return settings()["specialCityScore"].n(); }

int64_t CityWar::getCityAttackWindowMilli(std::string_view ucid) const {
  const auto name =
      isCityInSpecialList(ucid) ? std::string("specialCityAttackWindow") : starKeyOf(ucid) + "AttackWindow";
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

std::string_view CityWar::getDeployHint(std::string_view ucid) const {
  if (!checkCityDeployTS(ucid)) return "DeployPlayerTSHint";
  if (!checkCityDeployTime(ucid)) return "AttackTimeMissed";
  return checkCityDeployEligible() ? "" : "AllianceMemberOnly";
}

XSONObject CityWar::recordOf(const Amounts& army) const {
  auto units = XSONObject::obj();
  for (const auto type : unitTypes) {
    auto unit = i->d->db["units"][nameOf(type)].clone();
    unit.SetField("own", std::max<int64_t>(0, army[type]));
    unit.SetField("atk", rounded(float(unit["atk"].n()) * (1 + i->bm->getWorldWarBuff())));
    unit.SetField("population", i->units->getCurrentUnitPopulationByType(type));
    units.SetField(nameOf(type), unit);
  }
  updateUnitPrice(units);
  return XSONObject::obj({{"units", units}});
}

int64_t CityWar::getIllusionPrice(const Amounts& army) const {
  return i->playerItems->getWWIllusionPrice(calcArmyValue(recordOf(army)));
}

bool CityWar::deploy(std::string_view ucid, const Amounts& army, int64_t illusions) {
  const auto refused = [this](std::string_view why) {
    u->say(why, Tone::bad);
    return false;
  };
  if (const auto why = getDeployHint(ucid); !why.empty()) return refused(why);
  const auto record = recordOf(army);
  if (calcArmyValue(record) == 0) return refused("DeployMoreHint");
  if (!i->attack->checkCanBattle()) return false;
  Entries entries = {{"playerInfo.timeSand.curPoints", -getCityDeployTS(ucid)},
                     {"playerInfo.gem", -multiplied(illusions, getIllusionPrice(army))}};
  for (const auto& [type, unit] : record["units"])
    if (unit["own"].n() > 0) entries.emplace_back("units." + type + ".own", -unit["own"].n());
  if (!i->ledger->order({.command = "uploadCityBattleDetails",
                         .parameter = BSONObject::obj({{"ucid", ucid},
                                                       {"id", i->d->uuid},
                                                       {"type", "player"},
                                                       {"units", record["units"]},
                                                       {"deployMulti", illusions}}),
                         .entries = entries,
                         .refusedText = "RTSDeployFailed"}))
    return refused("RTSDeployFailed");
  u->say("DeployWaitServer", Tone::waiting);
  return true;
}

void CityWar::deployed() {
  const auto order = i->ledger->answered();
  if (order.exists())
    if (const auto gems = order["entries"]["playerInfo.gem"].n(0); gems < 0)
      i->analysis->analysisEvent("gemWWIllusion", "", "", gems);
  auto info = i->d->db["playerInfo"];
  info.AddField("wwBattleCount", 0);
  info["wwBattleCount"].IncNumber(1);
  i->sync->setPath("playerInfo.wwBattleCount");
  i->chests->addChest("worldWarChest");
  i->tasks->incDailyTaskNumber(daily::cityWar, 1);
  i->tasks->needUpdate();
  i->cities->checkUnvalidCitiesData(true);
}

bool CityWar::isCityOwner(std::string_view ucid) const {
  const auto city = i->cities->live(ucid);
  if (!city.exists()) return false;
  for (const auto& [none, owner] : city["ownerList3"])
    if (owner.str() == i->d->uuid) return true;
  return false;
}

int CityWar::getCityDeployRank(std::string_view ucid) const {
  const auto city = i->cities->live(ucid);
  if (!city.exists() || !city["battleScore"].HasField(i->d->uuid)) return 0;
  const auto own = city["battleScore"][i->d->uuid]["score"].n();
  int rank = 1;
  bool isAbove = true;  // among equal scores the first is ahead, as in the city's ranking
  for (const auto& [uuid, entry] : city["battleScore"]) {
    isAbove &= uuid != i->d->uuid;
    rank += entry["score"].n() > own || (isAbove && entry["score"].n() == own);
  }
  return rank;
}

XSONObject CityWar::lootOf(std::string_view ucid) const {
  for (const auto& [none, held] : i->cityLists->occupied())
    if (held.str() == ucid) return i->d->db["playerInfo"]["king"]["occupiedCitiesData"][ucid];
  return {};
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
