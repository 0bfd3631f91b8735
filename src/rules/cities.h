#pragma once

#include <map>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The cities of the real world, for which nations and brotherhoods fight. What never changes of one stands in
// a table of its own; all else is as the server last told it.
class Cities : public GameModule {
 public:
  Cities();
  void begin();  // the player's game is ready: asks for all that matters to him

  XSONObject land(std::string_view ucid) const;  // {na, co, la, lo, st, st2, buf}; no node for no city
  XSONObject live(std::string_view ucid) const;  // {pu2, ownerInfo3, ownerList3, ...}; no node until told
  std::string nameOf(std::string_view ucid) const;

  bool initCitiesDataReceieved() const { return received_; }  // an answer has come
  // The player's side holds some of which nothing is known yet. That ends soon, with an answer or without.
  bool areOwnAwaited() const;
  const XSONObject& wwPlayerRankArray() const { return playerRanks_; }
  const XSONObject& wwBrotherhoodRankArray() const { return brotherhoodRanks_; }

  void queryTargetCities();
  // Those whose attack window has opened since the last answer, and all that the player's side holds.
  void checkUnvalidCitiesData(bool updateRank);
  bool isCityNeedUpdate(std::string_view ucid) const;
  void frame();      // when nobody has asked for some minutes, or the player has another side
  void followWar();  // the player takes part: from now on twice a minute

  // The nations with which the player's own is at war, as one of the two holds the other's capital; true when
  // it is his.
  const std::map<std::string, bool, std::less<>>& nationWarStatus() const { return nationWar_; }

  void queryCitiesDataCallback(BSONObject answer);  // also that of "queryCitiesDataByIDs"

 private:
  void asked();
  void renewLoot(const XSONObject& occupied);
  void refreshNationWar();
  void addCapitalNotification();
  void announce(std::string_view ucid, bool isOwn);

  XSONObject live_ = XSONObject::obj();
  XSONObject playerRanks_ = XSONObject::arr(), brotherhoodRanks_ = XSONObject::arr();
  std::map<std::string, bool, std::less<>> nationWar_;
  int64_t askAgain_ = 0, awaitedUntil_ = 0;  // server time
  int64_t turtleTickMax_ = 0;                // after the last question, until it asks by itself
  std::string side_;                         // the brotherhood for which the last question was
  bool received_ = false, capitalAdded_ = false;
};

}  // namespace game
