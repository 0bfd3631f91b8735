#pragma once

#include <cstdint>
#include <string>

#include "engine/component.h"
#include "engine/routine.h"
#include "game/hubs.h"

namespace game {

// The player's nation and where he lives: proposed by the device's position, or chosen from the flags of all
// nations, which stands for their capital.
class CtlNationChooser : public GameComponent {
 public:
  SCENE(Image, nationIcon);
  SCENE(Text, nationName);
  SCENE(Scroll, nationScroll);
  SCENE(Object, nationList, locationWaiting);
  SCENE(Button, locationBtn);
  ACTIONS(setChosenNationIcon, getLocation);

  struct Home {
    std::string nation;                   // empty until one is chosen
    int64_t longitude = 0, latitude = 0;  // hundredths of a degree
  };
  const Home& home() const { return home_; }

  void shown() override { asked_ = false; }
  void eachFrame() override;

  void setChosenNationIcon(std::string_view nation);  // by hand
  void getLocation();

 private:
  void showHome();
  void goHome();
  void scrollHome();
  engine::Routine getLocationFunc();

  Home home_, found_;  // as chosen, and as the device said
  engine::Running search_;
  bool asked_ = false, noticed_ = false;
  bool homeward_ = false;  // the list goes to the nation that was found, once its flags stand
};

}  // namespace game
