#pragma once

#include <string>

#include "game/hubs.h"
#include "ui/ground.h"
#include "worldmap/battlefields.h"

namespace game {

// A place on the world map: who holds it, whether there is a fight, and its bonus. The further the player
// zooms out, the less text it shows. A tap chooses it.
class RTSLocation : public GameComponent {
 public:
  SCENE(Object, building, plate, words, banner, farFlag, battlingUI, shieldedUI);
  SCENE(Image, dome, cityIcon, bonusIcon, nationIcon, farNationIcon);
  SCENE(Text, occuName, bonusInfo, occupiedTime);
  SCENE(Ground, mapGround);
  std::string id;

  void fill(const XSONObject& place);
  void pressed(Pointer pointer) override { mapGround->pressed(pointer); }
  void dragged(Pointer pointer) override { mapGround->dragged(pointer); }
  void clicked(Pointer pointer) override;

  static Vec2 positionOnMap(const XSONObject& land);  // its position on the map

 private:
  using Holder = Battlefields::Holder;
  void showPicture(const XSONObject& land);
  void showHolder(const XSONObject& place, const XSONObject& land, bool isChosen);
  Colour ring(const XSONObject& place, Holder holder) const;
  bool isFighting(const XSONObject& battles, std::string_view uuid) const;

  float width_ = 0;    // of its picture
  int zoomStep_ = -1;  // 0 near, 1 middle, 2 far
};

}  // namespace game
