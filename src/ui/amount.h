#pragma once

#include <cstdint>
#include <string_view>

#include "engine/component.h"

namespace game {

// An amount of something, such as a price or loot: a picture with a number. Hidden while the amount is 0,
// unless showsNone="true".
//
//   <use template="Amount" name="loot" picture="money"/>
//   loot->set(report["oppLootMoney"].n());
class Amount : public engine::Component {
 public:
  SCENE(engine::Image, icon);
  SCENE(engine::Text, number);
  SCENE(bool, showsNone);

  void set(int64_t amount);
  void set(std::string_view picture, int64_t amount);
};

}  // namespace game
