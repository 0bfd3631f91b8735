#pragma once

#include <cstdint>
#include <string>

#include "engine/component.h"
#include "engine/routine.h"
#include "game/hubs.h"

namespace game {

// Lets the player choose a nation and a home: by the device's position, or by a flag, which stands for the
// capital of its nation.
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

  void shown() override { isLocationAsked_ = false; }
  void eachFrame() override;

  void setChosenNationIcon(std::string_view nation);  // from the list of flags
  void getLocation();

 private:
  void showHome();
  void useDeviceHome();
  void scrollHome();
  engine::Routine getLocationFunc();

  Home home_, deviceHome_;  // as chosen, and as the device said
  engine::Running search_;
  bool isLocationAsked_ = false, isHintShown_ = false;
  bool mustScrollHome_ = false;  // scroll to the nation of the position once all flags are made
};

}  // namespace game
