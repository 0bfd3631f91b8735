#pragma once

#include <cstdint>
#include <string_view>

#include "engine/component.h"

namespace game {

// How much of something a thing costs, brings or holds: a picture with a number, both gone while that is 0,
// but for one with showsNone="true".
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
