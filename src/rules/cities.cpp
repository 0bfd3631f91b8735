#include "rules/cities.h"

#include <array>
#include <cstdlib>

#include "battle/bonuses.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/file_io.h"
#include "data/typed_text.h"
#include "engine/log.h"
#include "net/remote_database_x.h"
#include "rules/brotherhood.h"
#include "rules/buff_manager.h"
#include "rules/city_lists.h"
#include "rules/sync.h"
#include "ui/banners.h"

namespace game {
namespace {

// Great capitals for the announcements to players of three nations. Their ids are also the text keys of their
// names.
constexpr std::string_view beijing = "a5b8f6b4-9274-4c7e-b816-35b776e160ee",
                           tokyo = "ea708771-1956-47f8-898d-340f4a7eec35",
                           taipei = "94a32db2-76b9-4e32-92f7-0c164cce6864",
                           washington = "311a2b66-b419-4a34-9184-6f676e158657",
                           london = "52abcab2-0336-4621-95fc-de57144c3fbe",
                           paris = "37162860-cb02-4f7f-94c1-cca0f169dcd1",
                           moscow = "9bc896f1-bbb2-4155-bcca-ebaa4d0cb6f1";

// In the order of their announcements.
std::array<std::string_view, 6> greatCapitalsBesides(std::string_view own) {
  return {
      washington, london, paris, own == beijing ? tokyo : beijing, moscow, own == taipei ? tokyo : taipei};
}

// Adds what the server may leave out of a city that nobody holds or attacks.
XSONObject whole(XSONObject city) {
  city.AddField("ownerList3", XSONObject::arr());
  city.AddField("battleScore", XSONObject::obj());
  return city;
}

// The capital of one of these three nations; empty for all others.
std::string_view greatCapitalOf(std::string_view nation) {
  return nation == "CN" ? beijing : nation == "JP" ? tokyo : nation == "TW" ? taipei : std::string_view();
}

}  // namespace

Cities::Cities() {
  for (const char* name : {"queryCitiesDataCallback", "queryCitiesDataByIDsCallback"})
    i->r->answers.onSuccess(name, this, &Cities::queryCitiesDataCallback);
}

void Cities::begin() {
  live_ = XSONObject::obj();
  playerRanks_ = brotherhoodRanks_ = XSONObject::arr();
  nationWar_.clear();
  received_ = capitalAdded_ = false;
  turtleTickMax_ = 200 * secondMs;
  awaitedUntil_ = i->d->serverTime + minuteMs;
  i->cityLists->updateCityCache();
  queryTargetCities();
}

XSONObject Cities::land(std::string_view ucid) const {
  const auto& all = i->fio->citiesHash;  // may still be loading when the first heartbeat is answered
  return all.exists() ? all[ucid] : all;
}

XSONObject Cities::live(std::string_view ucid) const { return live_[ucid]; }

std::string Cities::nameOf(std::string_view ucid) const {
  if (hasText(ucid)) return text(ucid);
  const auto city = land(ucid);
  return city.exists() ? city["na"].str() : "";
}

void Cities::addBonus(BattleBonuses& bonuses, std::string_view ucid) const {
  const auto fixed = land(ucid), city = live(ucid);
  const auto kind = fixed.exists() ? fixed["buf"].n(0) : 0;
  if (city.exists() && kind >= 1 && kind <= int64_t(2 * unitTypes.size()))
    addCityBonus(bonuses, i->d->db["gameSettings"], fixed["st"].n(), city["lv"].n(), int(kind));
}

void Cities::addBonuses(BattleBonuses& bonuses) const {
  for (const auto& [none, ucid] : i->cityLists->occupied())
    engine::guarded("bonus of a city", [&] { addBonus(bonuses, ucid.str()); });
}

bool Cities::areOwnAwaited() const {
  const auto held = i->d->db["playerInfo"]["king"]["occupiedCitiesData"];
  return !received_ && i->d->serverTime < awaitedUntil_ && held.exists() && held.Count() > 0;
}

void Cities::asked() {
  nextRequest_ = i->d->serverTime + turtleTickMax_;
  lastUBID_ = i->brotherhood->getUBID();
}

void Cities::queryTargetCities() {
  asked();
  i->r->queue("queryCitiesData",
              XSONObject::obj({{"queryNearby", true},
                               {"locationKey", i->cityLists->getLocationKey()},
                               {"NearbyUCIDList", i->cityLists->nearby().clone()},
                               {"queryOccupied", true},
                               {"uuid", i->d->uuid},
                               {"ubid", lastUBID_},
                               {"queryMajor2", true}}),
              quietly);
}

bool Cities::isCityNeedUpdate(std::string_view ucid) const {
  const auto city = live(ucid);
  return !city.exists() || city["pu2"].n() <= i->d->serverTime;
}

// Sent even when the list is empty: the answer also has the cities of the player's side and, with
// `updateRank`, the rankings.
void Cities::checkUnvalidCitiesData(bool updateRank) {
  auto old = XSONObject::arr();
  for (const auto& ucid : i->cityLists->withDistance())
    if (isCityNeedUpdate(ucid)) old.Add(ucid);
  asked();
  i->r->queue("queryCitiesDataByIDs",
              XSONObject::obj({{"updateRank", updateRank}, {"requestedCitiesID", old}}), quietly);
}

void Cities::followWar() { turtleTickMax_ = 30 * secondMs; }

// Repeats the first request until it is answered, as the player can't enter the world war before.
void Cities::frame() {
  if (i->d->serverTime < nextRequest_ && i->brotherhood->getUBID() == lastUBID_) return;
  received_ ? checkUnvalidCitiesData(false) : queryTargetCities();
}

void Cities::queryCitiesDataCallback(BSONObject answer) {
  const auto data = answer["citiesData"];
  for (const char* part :
       {"nearbyCitiesData", "occupiedCitiesData3", "majorCitiesData", "requestedCitiesData"})
    if (data[part].exists())
      for (const auto& [ucid, city] : data[part])
        if (land(ucid).exists() && city.IsObject()) live_.SetField(ucid, whole(city));
  if (data["playerRankData3"].exists()) playerRanks_ = data["playerRankData3"];
  if (data["brotherhoodRankData3"].exists()) brotherhoodRanks_ = data["brotherhoodRankData3"];
  received_ = true;

  const auto occupied =
      data["occupiedCitiesData3"].exists() ? data["occupiedCitiesData3"] : XSONObject::obj();
  i->cityLists->setOccupiedCitiesID(occupied);
  i->bm->refresh();  // held cities strengthen units
  i->cityLists->sortMajorCitiesByPU();
  refreshNationWar();
  addCapitalNotification();
  renewLoot(occupied);
}

// A city can be looted anew each time it was conquered anew, but not after leaving the brotherhood and coming
// back: the loot records of lost cities are kept for a week.
void Cities::renewLoot(const XSONObject& occupied) {
  constexpr int64_t remembered = 7 * dayMs;
  auto king = i->d->db["playerInfo"]["king"];
  king.AddField("occupiedCitiesData", XSONObject::obj());
  auto loot = king["occupiedCitiesData"];
  const auto before = loot.ToString();
  for (const auto& ucid : loot.keys())
    if (!occupied.HasField(ucid) && loot[ucid]["countdown"].n() < i->d->serverTime - remembered)
      loot.RemoveField(ucid);
  for (const auto& [ucid, city] : occupied) {
    const auto rules = i->d->db["gameSettings"]["kingLootConfig"];
    const auto since = city["occupyTime3"].n(0);
    if (!land(ucid).exists() || (loot.HasField(ucid) && loot[ucid]["resetTime"].n() == since)) continue;
    const auto star = "star" + std::to_string(land(ucid)["st"].n());
    loot.SetField(
        ucid,
        XSONObject::obj({{"lootLeft", rules[star]["maxLoot"].n()}, {"resetTime", since}, {"countdown", 0}}));
  }
  if (loot.ToString() != before) i->sync->setKingData();
}

void Cities::refreshNationWar() {
  nationWar_.clear();
  const auto own = i->d->db["playerInfo"]["nation"].str();
  for (const auto& [nation, capital] : i->fio->countryCapitalMap) {
    const auto city = live(capital.str());
    if (!city.exists() || !city["ownerInfo3"].exists()) continue;
    const auto owner = city["ownerInfo3"];
    const auto holder = owner["brotherhoodNation"].str(owner["nation"].str(""));
    if (holder.empty() || holder == nation) continue;
    if (nation == own) nationWar_.emplace(holder, false);
    if (holder == own) nationWar_[nation] = true;
  }
}

// Once after each start of the game: announces capitals whose attack window is just opening.
void Cities::addCapitalNotification() {
  if (capitalAdded_) return;
  capitalAdded_ = true;
  const auto nation = i->d->db["playerInfo"]["nation"].str();
  if (const auto own = greatCapitalOf(nation); !own.empty()) {
    announce(own, true);
    for (const auto capital : greatCapitalsBesides(own)) announce(capital, false);
    return;
  }
  const auto own = i->fio->countryCapitalMap[nation].str("");
  announce(own, true);
  for (const auto& ucid : i->d->db["gameSettings"]["worldWarSettings"]["specialCityList"].keys())
    if (ucid != own) announce(ucid, false);
}

void Cities::announce(std::string_view ucid, bool isOwn) {
  const auto city = live(ucid);
  if (!city.exists() || std::abs(i->d->serverTime - city["pu2"].n()) > minuteMs) return;
  const auto name = nameOf(ucid);
  const auto news = isOwn ? text("CityDefendNotification", {getLightGreenText(name)})
                          : text("CityInvadeNotification", {getLightRedText(name)});
  const bool isGreat = !greatCapitalOf(i->d->db["playerInfo"]["nation"].str()).empty();
  u->banners->addBroadcast(isOwn && !isGreat ? news : text("GlobalBroadcast") + " " + news,
                           std::string(ucid) + "Start", 2);
}

}  // namespace game
