#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/component.h"

namespace game {

struct ItemShown {
  std::string picture = "none";
  std::string quality = "";           // "White" to "Orange", or "Yellow"; empty for none
  std::optional<int64_t> count = {};  // without one, `uncounted` is shown
  int64_t level = 0;                  // not shown when 0
  bool isGrey = false;                // not owned, or not yet available
  const char* uncounted = "";         // text shown without a count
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
  engine::Colour plain_;  // tint of a tile without a quality
};

}  // namespace game
