#pragma once

#include <map>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

struct BattleBonuses;

// The real cities for which nations and brotherhoods fight in the world war. `land` has a city's fixed data,
// from a table; `live` has what the server sent last.
class Cities : public GameModule {
 public:
  Cities();
  void begin();  // once the player's data is loaded: requests the cities that concern them

  XSONObject land(std::string_view ucid) const;  // {na, co, la, lo, st, st2, buf}; no node if unknown
  XSONObject live(std::string_view ucid) const;  // {pu2, ownerInfo3, ownerList3, ...}; no node until received
  std::string nameOf(std::string_view ucid) const;

  // A held city strengthens one kind of units; of several that strengthen the same, only the best counts.
  void addBonus(BattleBonuses& bonuses, std::string_view ucid) const;
  void addBonuses(BattleBonuses& bonuses) const;  // of all cities that the player's side holds

  bool initCitiesDataReceieved() const { return received_; }  // an answer has come
  // The data of cities held by the player's side is still missing. False after a minute, even without an
  // answer.
  bool areOwnAwaited() const;
  const XSONObject& wwPlayerRankArray() const { return playerRanks_; }
  const XSONObject& wwBrotherhoodRankArray() const { return brotherhoodRanks_; }
  void setBrotherhoodRanks(const XSONObject& ranks) { brotherhoodRanks_ = ranks; }

  void queryTargetCities();
  // Requests the cities that are not known yet or whose attack window has opened, and all that the player's
  // side holds.
  void checkUnvalidCitiesData(bool updateRank);
  bool isCityNeedUpdate(std::string_view ucid) const;
  void frame();      // requests again after some minutes, or for another brotherhood
  void followWar();  // the player takes part in the war: from now on requests twice a minute

  // Nations at war with the player's own, because one of the two holds the other's capital. True when the
  // player's nation is the one that holds it.
  const std::map<std::string, bool, std::less<>>& nationWarStatus() const { return nationWar_; }

  void queryCitiesDataCallback(BSONObject answer);  // also handles "queryCitiesDataByIDs"

 private:
  void asked();
  void renewLoot(const XSONObject& occupied);
  void refreshNationWar();
  void addCapitalNotification();
  void announce(std::string_view ucid, bool isOwn);

  XSONObject live_ = XSONObject::obj();
  XSONObject playerRanks_ = XSONObject::arr(), brotherhoodRanks_ = XSONObject::arr();
  std::map<std::string, bool, std::less<>> nationWar_;
  int64_t nextRequest_ = 0, awaitedUntil_ = 0;  // server time
  int64_t turtleTickMax_ = 0;                   // time between two requests, milliseconds
  std::string lastUBID_;                        // the player's brotherhood at the last request
  bool received_ = false, capitalAdded_ = false;
};

}  // namespace game
