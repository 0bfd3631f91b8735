#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/component.h"

namespace game {

struct ItemShown {
  std::string picture = "none";
  std::string quality = "";           // "White" to "Orange", or "Yellow"; empty for a thing without
  std::optional<int64_t> count = {};  // 0 says that there is none
  int64_t level = 0;                  // 0 says nothing
  bool isGrey = false;                // there is none of it, or not yet
  const char* uncounted = "";         // stands in place of a count
};

// A thing on a framed tile in the colour of its quality.
//
//   showRows<ItemTile>(grid, "Tile", items);  // a std::vector<ItemShown>
class ItemTile : public engine::Component {
 public:
  SCENE(engine::Image, picture);
  SCENE(engine::Text, count, level);
  SCENE(class Cover, cover);

  void created() override;
  void fill(const ItemShown& item);

 private:
  engine::Colour plain_;  // of a tile without a quality
};

}  // namespace game
