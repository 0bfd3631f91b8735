#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/component.h"

namespace game {

struct RankShown {
  struct Prize {
    std::string picture = "none";
    int64_t amount = 0;
  };
  int64_t place = 0;
  bool own = false;       // the row of the player, or of their brotherhood or nation
  std::string icon = "";  // of a brotherhood or nation, where these are ranked
  std::string name = "";
  // Optional columns, which must be the same in all rows of a list. An empty text, and a prize without a
  // picture, shows as "- -". At most two prizes.
  std::optional<std::string> nation = std::nullopt;  // its code, shown beside its flag
  std::optional<std::string> brotherhood = std::nullopt;
  std::string brotherhoodIcon = "";
  std::optional<int64_t> points = std::nullopt;
  std::vector<Prize> prizes = {};
};

// A row in a ranking of players, brotherhoods or nations. Headings for the same columns stand above the list;
// a heading without a text key is hidden.
//
//   <use template="RankHeadings" whoKey="PlayerName" pointsKey="Honor"/>
//   <scroll ...><column name="ranks" .../></scroll>
//   showRows<RankRow>(ranks, "RankRow", places);  // a std::vector<RankShown>
class RankRow : public engine::Component {
 public:
  SCENE(engine::Text, place, nationCode, who, brotherhood, points);
  SCENE(engine::Image, medal, nation, icon, brotherhoodIcon);
  SCENE(engine::Object, group, prizeColumn);
  SCENE(engine::List<class Amount>, prizes);

  void fill(const RankShown& rank);
};

}  // namespace game
