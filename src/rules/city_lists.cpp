#include "rules/city_lists.h"

#include <algorithm>

#include "data/database.h"
#include "data/durations.h"
#include "data/earth.h"
#include "data/file_io.h"
#include "data/numbers.h"
#include "rules/cities.h"

namespace game {
namespace {

constexpr int64_t majorStar = 10, nearBox = 1500;  // `nearBox`: hundredths of a degree, each way
constexpr size_t mostNear = 100;
constexpr int mostFavourites = 10;

// Ids with the number by which they are sorted, smallest first.
using Ranked = std::vector<std::pair<double, std::string>>;

XSONObject idsInOrder(Ranked cities, size_t most = std::string::npos) {
  std::ranges::stable_sort(cities, {}, &Ranked::value_type::first);
  auto ids = XSONObject::arr();
  for (const auto& [number, ucid] : cities)
    if (size_t(ids.Count()) < most) ids.Add(ucid);
  return ids;
}

}  // namespace

XSONObject CityLists::cache() const { return i->d->db["citiesCache"]; }

// Bonuses read this list before the first data of cities; a server that doesn't keep it sends none.
XSONObject CityLists::occupied() const {
  const auto held = cache()["occupied"];
  return held.exists() ? held : XSONObject::arr();
}

void CityLists::keep() {
  i->d->marks.setWritable("citiesCache", true);
  i->d->syncLocalDB();
}

void CityLists::updateCityCache() {
  auto lists = cache();  // a server that keeps none of these leaves them to this machine
  for (const char* name : {"major", "favList"}) lists.AddField(name, XSONObject::arr());
  lists.AddField("fav", XSONObject::obj());
  const auto location = i->d->db["playerInfo"]["location"];
  locationKey_ = std::to_string(location["latitude"].n()) + "," + std::to_string(location["longitude"].n());
  updateMajorCitiesTS();
  setNearbyCitiesID();
  sortMajorCitiesByDistance();
  keep();
}

void CityLists::updateCityCacheOnLocationChange() {
  cache().SetField("major", XSONObject::arr());
  updateCityCache();
}

double CityLists::distanceTo(const XSONObject& city) const {
  const auto location = i->d->db["playerInfo"]["location"];
  return getDistance(location["latitude"].n(), location["longitude"].n(), city["la"].n(), city["lo"].n());
}

void CityLists::updateMajorCitiesTS() {
  auto distances = XSONObject::obj();
  for (const auto& [ucid, city] : i->fio->citiesHash)
    if (city["st2"].n() >= majorStar) distances.SetField(ucid, distanceTo(city));
  cache().SetField("ts", XSONObject::obj({{locationKey_, distances}}));
}

void CityLists::setNearbyCitiesID() {
  const auto location = i->d->db["playerInfo"]["location"];
  Ranked near;
  for (const auto& [ucid, city] : i->fio->citiesHash)
    if (city["st2"].n() >= majorStar && std::abs(city["la"].n() - location["latitude"].n()) <= nearBox &&
        std::abs(city["lo"].n() - location["longitude"].n()) <= nearBox)
      near.emplace_back(distanceTo(city), ucid);
  cache().SetField("nearby", XSONObject::obj({{locationKey_, idsInOrder(std::move(near), mostNear)}}));
  for (const auto& [none, ucid] : nearby())
    cache()["ts"][locationKey_].SetField(ucid.str(), truncated(distanceTo(i->fio->citiesHash[ucid.str()])));
}

void CityLists::sortNearbyCitiesIDByPU() {
  if (i->d->serverTime < nextNearbySort_ || !nearby().exists()) return;
  nextNearbySort_ = i->d->serverTime + minuteMs;
  Ranked cities;
  for (const auto& [none, ucid] : nearby()) {
    const auto city = i->cities->live(ucid.str());
    cities.emplace_back(city.exists() ? double(city["pu2"].n()) : std::numeric_limits<double>::max(),
                        ucid.str());
  }
  cache()["nearby"].SetField(locationKey_, idsInOrder(std::move(cities)));
}

bool CityLists::isMajorAbroad(const XSONObject& city) const {
  return city["st2"].n() == majorStar && city["co"].str() != i->d->db["playerInfo"]["nation"].str();
}

void CityLists::sortMajorCitiesByPU() {
  if (i->d->serverTime < nextMajorSort_) return;
  nextMajorSort_ = i->d->serverTime + 2 * minuteMs;
  Ranked cities;
  for (const auto& [ucid, city] : i->fio->citiesHash)
    if (const auto live = i->cities->live(ucid); live.exists() && isMajorAbroad(city))
      cities.emplace_back(double(live["pu2"].n()), ucid);
  cache().SetField("major", idsInOrder(std::move(cities)));
  i->d->syncLocalDB();
}

void CityLists::sortMajorCitiesByDistance() {
  if (major().Count() > 0) return;
  Ranked cities;
  for (const auto& [ucid, city] : i->fio->citiesHash)
    if (isMajorAbroad(city)) cities.emplace_back(double(getCityDeploayDistance(ucid)), ucid);
  cache().SetField("major", idsInOrder(std::move(cities)));
}

void CityLists::setOccupiedCitiesID(const XSONObject& cities) {
  Ranked held;
  for (const auto& ucid : cities.keys())
    if (const auto city = i->cities->land(ucid); city.exists())
      held.emplace_back(-double(city["st2"].n()), ucid);
  const auto ids = idsInOrder(std::move(held));
  if (ids.Equals(occupied())) return;
  cache().SetField("occupied", ids);
  keep();
}

// Distances of major cities and of those nearby are cached; others are computed here.
int64_t CityLists::getCityDeploayDistance(std::string_view ucid) const {
  const auto known = cache()["ts"][locationKey_];
  if (known.exists() && known.HasField(ucid)) return known[ucid].n();
  return rounded<int64_t>(distanceTo(i->cities->land(ucid)));
}

bool CityLists::addCityToFavoriate(std::string_view ucid) {
  if (favourites().Count() >= mostFavourites) return false;
  favourites().Add(ucid);
  cache()["fav"].SetField(ucid, 1);
  keep();
  return true;
}

bool CityLists::deleteCityFromFavoriate(std::string_view ucid) {
  if (!isCityFavoriate(ucid)) return false;
  favourites().Remove(ucid);
  cache()["fav"].RemoveField(ucid);
  keep();
  return true;
}

bool CityLists::isCountryMajorCitiesExist(std::string_view co) const {
  return i->fio->countryCityMap.HasField(co);
}

XSONObject CityLists::getCountryMajorCitiesID(std::string_view co) const {
  return i->fio->countryCityMap[co];
}

int CityLists::getCountryMajorCitiesIDCount(std::string_view co) const {
  return isCountryMajorCitiesExist(co) ? getCountryMajorCitiesID(co).Count() : 0;
}

std::string CityLists::calcPlayerNation(int64_t longitude, int64_t latitude) const {
  std::string nation;
  float nearest = std::numeric_limits<float>::max();
  for (const auto& [id, city] : i->fio->citiesHash) {
    const auto distance = getDistance(latitude, longitude, city["la"].n(), city["lo"].n());
    if (distance >= nearest) continue;
    nearest = distance;
    nation = city["co"].str();
  }
  return nation;
}

}  // namespace game
