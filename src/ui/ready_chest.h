#pragma once

#include <cstdint>
#include <optional>

#include "engine/component.h"

namespace game {

// A chest that hops once the player may open it; until then it is grey, with a countdown below it.
//
//   <use template="ReadyChest" name="honorChest" picture="vipChest" open="getHonorRewards"/>
//   honorChest->set(next - i->d->serverTime);
class ReadyChest : public engine::Component {
 public:
  SCENE(engine::Image, chest);
  SCENE(engine::Text, countdown);

  // Milliseconds until the chest can be opened; ready from 0 on. Pass none while that is not known yet.
  void set(std::optional<int64_t> left);
  void hop(bool yes);
};

}  // namespace game
