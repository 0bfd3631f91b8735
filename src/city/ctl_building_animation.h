#pragma once

#include <string>

#include "city/building_panels.h"
#include "city/ctl_back_layer.h"
#include "city/placement.h"
#include "game/hubs.h"

namespace game {

// A building in the city: its picture, labels, and effects while it is being built. It turns red where it has
// no room. After a long press the player can move it.
class CtlBuildingAnimation : public GameComponent {
 public:
  SCENE(Image, chosen, activeChild);
  SCENE(Object, plates);
  SCENE(Object, buildingAnimation, falldownAnimation);
  SCENE(CtlBackLayer, background);
  SCENE(Placement, temp);

  void created() override;
  void eachFrame() override;
  void removed() override;
  void pressed(Pointer pointer) override;
  void released(Pointer) override { isKeptdown_ = false; }
  void clicked(Pointer) override;
  void dragged(Pointer pointer) override;
  void overlapBegan(Object&) override { ++overlaps_; }
  void overlapEnded(Object&) override { --overlaps_; }

  std::string id;  // empty for a new building that is not placed yet
  void setKind(std::string_view buildType) { buildType_ = buildType; }
  const std::string& buildType() const { return buildType_; }
  void fill(const XSONObject& record);

  void setMoving(bool yes) { isMoving_ = yes; }  // while it follows the finger
  bool checkCollision() const { return overlaps_ > 0; }
  float reach() const;  // from its middle to the edge of its ground

 private:
  void showSprite(const std::string& name);
  void showWork(bool busy);
  void checkMove();
  Colour pulse() const;

  std::string buildType_;
  Ref<BuildingPanels> panels_;
  bool isMoving_ = false, isKeptdown_ = false;
  double keptdowntime_ = 0;  // seconds
  float middleToFoot_ = 0;   // from its middle to the lower edge of its picture
  int overlaps_ = 0;         // number of other buildings whose ground it overlaps
  Vec3 dragOffset_;
  Vec3 pulseColour_;                   // colour of the pulse while it is being built
  std::array<double, 4> pulsePhases_;  // phases of the pulse
};

}  // namespace game
