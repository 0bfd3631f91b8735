#pragma once

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// A row for an army on the world map: its player and its units.
class RTSArmyElement : public GameComponent {
 public:
  SCENE_MAYBE(Image, playerNation, broIcon);
  SCENE_MAYBE(Text, playerName, broName, vipNr);
  SCENE(Object, unitList);
  std::string id;

  void fill(const XSONObject& army);
};

}  // namespace game
