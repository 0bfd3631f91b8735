#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The cities that a player sees: those near him, those that his side holds, the great ones of other nations
// and his favourites, by their ids. Those near him are found anew at each start, as the world may have new
// ones.
class CityLists : public GameModule {
 public:
  const std::string& getLocationKey() const { return locationKey_; }  // "latitude,longitude"
  void updateCityCache();
  void updateCityCacheOnLocationChange();  // he has another place and nation now

  XSONObject nearby() const { return cache()["nearby"][locationKey_]; }
  XSONObject occupied() const { return cache()["occupied"]; }
  XSONObject major() const { return cache()["major"]; }
  XSONObject favourites() const { return cache()["favList"]; }
  std::vector<std::string> withDistance() const { return cache()["ts"][locationKey_].keys(); }

  void sortNearbyCitiesIDByPU();  // whose attack window opens first; seldom
  void sortMajorCitiesByPU();
  void setOccupiedCitiesID(const XSONObject& cities);

  int64_t getCityDeploayDistance(std::string_view ucid) const;  // kilometres

  bool isCityFavoriate(std::string_view ucid) const { return cache()["fav"].HasField(ucid); }
  bool addCityToFavoriate(std::string_view ucid);  // false when there are too many
  bool deleteCityFromFavoriate(std::string_view ucid);

  bool isCountryMajorCitiesExist(std::string_view co) const;
  XSONObject getCountryMajorCitiesID(std::string_view co) const;  // no node for no country
  int getCountryMajorCitiesIDCount(std::string_view co) const;
  std::string calcPlayerNation(int64_t longitude, int64_t latitude) const;  // that of the nearest city

 private:
  XSONObject cache() const;
  void keep();
  void updateMajorCitiesTS();
  void setNearbyCitiesID();
  void sortMajorCitiesByDistance();
  bool isMajorAbroad(const XSONObject& city) const;
  double distanceTo(const XSONObject& city) const;

  std::string locationKey_;
  int64_t sortNearby_ = 0, sortMajor_ = 0;  // server time of the next
};

}  // namespace game
