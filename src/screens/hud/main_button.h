#pragma once

#include <string>

#include "game/hubs.h"
#include "ui/badges.h"

namespace game {

// One of the main buttons over the city: a picture with its title below, and a badge while there is something
// new behind it. It opens a screen.
//
//   <use template="MainButton" name="BtnInventory" picture="bag" titleKey="BtnInventory" screen="inventoryUI"
//        badge="newInventoryAdded"/>
class MainButton : public GameComponent {
 public:
  SCENE(std::string, hops);    // the badges for which its picture hops
  SCENE(std::string, palace);  // the setting with the palace level that unlocks it; empty: always there
  SCENE(Image, icon);

  void created() override { hops_ = Badges::named(hops); }
  void eachFrame() override;
  bool isUnlocked() const;

 private:
  Badges::Flags hops_;
};

}  // namespace game
