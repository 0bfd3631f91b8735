#pragma once

#include <string>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// A battle under way at a place: who fights whom, and with what armies.
class RTSBattlingInfo : public GameComponent {
 public:
  SCENE(class PlayerLine, p1, p2);
  SCENE(Object, p1Units, p2Units);
  std::string id;

  void fill(const XSONObject& battle);

 private:
  void showArmy(const Ref<Object>& list, const XSONObject& units);
};

}  // namespace game
