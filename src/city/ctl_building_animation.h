#pragma once

#include <string>

#include "city/building_panels.h"
#include "city/ctl_back_layer.h"
#include "city/placement.h"
#include "game/hubs.h"

namespace game {

// A building as the player sees it: its picture, what is being done at it, its name, and whether there is
// room where it stands. Held for a second, it can be moved.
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

  std::string id;  // empty for a new one, which has no place yet
  void setKind(std::string_view buildType) { buildType_ = buildType; }
  const std::string& buildType() const { return buildType_; }
  void fill(const XSONObject& record);

  void setMoving(bool yes) { isMoving_ = yes; }  // it follows the finger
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
  float foot_ = 0;           // how far its picture reaches below its middle
  int overlaps_ = 0;         // with the grounds of others
  Vec3 dragOffset_;
  Vec3 base_;                    // the colour in which it pulses while it is being built
  std::array<double, 4> seeds_;  // and when
};

}  // namespace game
