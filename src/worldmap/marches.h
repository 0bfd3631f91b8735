#pragma once

#include <cstdint>
#include <limits>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/entries.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The armies that march over the battlefield on show, and the orders that the player gives to his own.
// Soldiers come from his camp to a rally point, and from there to all other places; they come
// home only when he changes the battlefield.
class Marches : public GameModule {
 public:
  Marches();

  enum class Whose { player, fellow, other };
  struct March {
    std::string umid, from, to;
    int64_t start = 0, end = 0;  // by the server's clock
    Whose whose = Whose::other;
    XSONObject record;
  };

  // By their "umid". One that several lists have is the player's, else his brotherhood's. So many of each
  // way, his own first.
  std::map<std::string, March> underWay(int mostOnOneWay = std::numeric_limits<int>::max()) const;
  std::optional<March> chosen() const;  // by the player, while it is under way

  // The unit that stands for an army: the one that takes most room.
  struct Leader {
    std::string unitType;
    int64_t unitPhase = 0;
  };
  Leader leaderOf(const XSONObject& army) const;

  // From where the player can send somebody to a place, the nearest first: "camp", or places of the map.
  std::vector<std::string> sourcesFor(std::string_view place) const;
  // Who stands there: records by the names of units; those of the camp by their kinds.
  XSONObject troopsAt(std::string_view source) const;
  int64_t getRTSCityDistance(std::string_view from, std::string_view to) const;

  using Counts = std::vector<std::pair<std::string, int64_t>>;  // of troops by these names
  struct Duration {
    int64_t plain = 0,
            seconds = 0;  // what the slowest of them takes, and how long it is with the player's bonus
    int64_t faster = 0;   // percent
  };
  Duration marchTime(std::string_view from, std::string_view to, const Counts& counts) const;

  // They leave at once; refused, all are where they were. False when there are not as many.
  bool deploy(const std::string& from, const std::string& to, const Counts& counts);

  // The player's own march takes so many seconds less, for gems or for another price.
  int64_t secondsLeft(const March& march) const;
  int64_t getAccePrice(int64_t seconds) const;
  bool hurry(const March& march, int64_t seconds) {
    return hurry(march, seconds, {{"playerInfo.gem", -getAccePrice(seconds)}});
  }
  bool hurry(const March& march, int64_t seconds, const Entries& price);
  void recall(const March& march);

 private:
  void rtsDeployCallback(BSONObject answer);
  void rtsAccelerateCallback(BSONObject answer);
  void rtsRecallCallback(BSONObject answer);

  std::string unionKey(const March& march) const;
  void noteVersion();
  bool isToldAlready() const;

  std::pair<std::string, int64_t>
      orderedAt_;  // the battlefield, and the version of the player's section then
};

}  // namespace game
