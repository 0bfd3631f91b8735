#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Ids of the cities that the player's screens list: those nearby, those held by the player's side, major ones
// abroad, and favourites. Cities nearby are computed anew at each start, as the world may have new ones.
class CityLists : public GameModule {
 public:
  const std::string& getLocationKey() const { return locationKey_; }  // "latitude,longitude"
  void updateCityCache();
  void updateCityCacheOnLocationChange();  // after the player's place and nation have changed

  XSONObject nearby() const { return cache()["nearby"][locationKey_]; }
  XSONObject occupied() const;
  XSONObject major() const { return cache()["major"]; }
  XSONObject favourites() const { return cache()["favList"]; }
  std::vector<std::string> withDistance() const { return cache()["ts"][locationKey_].keys(); }

  void sortNearbyCitiesIDByPU();  // by the opening of their attack windows; at most once a minute
  void sortMajorCitiesByPU();
  void setOccupiedCitiesID(const XSONObject& cities);

  int64_t getCityDeploayDistance(std::string_view ucid) const;  // kilometres

  bool isCityFavoriate(std::string_view ucid) const { return cache()["fav"].HasField(ucid); }
  bool addCityToFavoriate(std::string_view ucid);  // false when there are too many
  bool deleteCityFromFavoriate(std::string_view ucid);

  bool isCountryMajorCitiesExist(std::string_view co) const;
  XSONObject getCountryMajorCitiesID(std::string_view co) const;  // no node for an unknown country
  int getCountryMajorCitiesIDCount(std::string_view co) const;
  std::string calcPlayerNation(int64_t longitude, int64_t latitude) const;  // nation of the nearest city

 private:
  XSONObject cache() const;
  void keep();
  void updateMajorCitiesTS();
  void setNearbyCitiesID();
  void sortMajorCitiesByDistance();
  bool isMajorAbroad(const XSONObject& city) const;
  double distanceTo(const XSONObject& city) const;

  std::string locationKey_;
  int64_t nextNearbySort_ = 0, nextMajorSort_ = 0;  // server time of the next sorting
};

}  // namespace game
