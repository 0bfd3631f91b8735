#pragma once

#include <cstdint>
#include <optional>

#include "engine/component.h"

namespace game {

// A chest that hops while the player may open it, and is grey until then; below it stands how long that is.
//
//   <use template="ReadyChest" name="honorChest" picture="vipChest" open="getHonorRewards"/>
//   honorChest->set(next - i->d->serverTime);
class ReadyChest : public engine::Component {
 public:
  SCENE(engine::Image, chest);
  SCENE(engine::Text, countdown);

  void set(std::optional<int64_t> left);  // milliseconds; from 0 on it is ready; none for a chest that is not
                                          // known yet
  void hop(bool yes);
};

}  // namespace game
