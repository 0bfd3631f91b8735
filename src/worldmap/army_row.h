#pragma once

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// An army of the world map: whose it is, and who is in it.
class RTSArmyElement : public GameComponent {
 public:
  SCENE_MAYBE(Image, playerNation, broIcon);
  SCENE_MAYBE(Text, playerName, broName, vipNr);
  SCENE(Object, unitList);
  std::string id;

  void fill(const XSONObject& army);
};

}  // namespace game
