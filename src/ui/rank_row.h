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
  bool own = false;       // the player's, or that of his brotherhood or nation
  std::string icon = "";  // of a brotherhood or nation that has the place itself
  std::string name = "";
  // Columns that a list has or has not, the same in all of its rows. "- -" stands for what is empty, and for
  // a prize without a picture: there are up to two.
  std::optional<std::string> nation = std::nullopt;  // flag and code
  std::optional<std::string> brotherhood = std::nullopt;
  std::string brotherhoodIcon = "";
  std::optional<int64_t> points = std::nullopt;
  std::vector<Prize> prizes = {};
};

// A place in a ranking of players, brotherhoods or nations. Headings over the same columns stand above the
// list; one without a text leaves its column out.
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
