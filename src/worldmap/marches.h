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

// The marches on the battlefield on show, and the orders that the player gives to their own. Soldiers go from
// the player's camp to a rally point, and from there to all other places. They come home when the player
// leaves the battlefield, or recalls a march that came directly from the camp.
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

  // All marches by their "umid". One that stands in several lists counts as the player's, else as the
  // brotherhood's. `maxPerRoute` limits those between the same two places, the player's first.
  std::map<std::string, March> underWay(int maxPerRoute = std::numeric_limits<int>::max()) const;
  std::optional<March> chosen() const;  // the march that the player has chosen, while it is under way

  // The unit that represents an army on the map: the one that takes the most population.
  struct Leader {
    std::string unitType;
    int64_t unitPhase = 0;
  };
  Leader leaderOf(const XSONObject& army) const;

  // From where the player can send soldiers to a place, the nearest first: "camp", or places of the map.
  std::vector<std::string> sourcesFor(std::string_view place) const;
  // The player's soldiers at a source: records by unit name, for the camp by unit type.
  XSONObject troopsAt(std::string_view source) const;
  int64_t getRTSCityDistance(std::string_view from, std::string_view to) const;

  using Counts = std::vector<std::pair<std::string, int64_t>>;  // numbers of soldiers, named as in `troopsAt`
  // How long a march takes at the pace of its slowest unit: `plain` seconds without the player's bonus,
  // `seconds` with it. The bonus makes the march `faster` by so many percent.
  struct Duration {
    int64_t plain = 0, seconds = 0;
    int64_t faster = 0;
  };
  Duration marchTime(std::string_view from, std::string_view to, const Counts& counts) const;

  // Sends soldiers off. If the server refuses, they are given back. False when the source has fewer.
  bool deploy(const std::string& from, const std::string& to, const Counts& counts);

  // `speedUp` shortens the player's own march by so many seconds, for gems or for another price.
  int64_t secondsLeft(const March& march) const;
  int64_t getAccePrice(int64_t seconds) const;
  bool speedUp(const March& march, int64_t seconds) {
    return speedUp(march, seconds, {{"playerInfo.gem", -getAccePrice(seconds)}});
  }
  bool speedUp(const March& march, int64_t seconds, const Entries& price);
  void recall(const March& march);

 private:
  void rtsDeployCallback(BSONObject answer);
  void rtsAccelerateCallback(BSONObject answer);
  void rtsRecallCallback(BSONObject answer);

  std::string unionKey(const March& march) const;
  void noteVersion();
  bool isAlreadySynced() const;

  std::pair<std::string, int64_t> versionAtOrder_;  // the battlefield and the version of the player's section
                                                    // when the last order was sent
};

}  // namespace game
