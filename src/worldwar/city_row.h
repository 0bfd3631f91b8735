#pragma once

#include <string>

#include "game/hubs.h"

namespace game {

// A row for a city of the world war: who holds it, its bonus, what it costs to send an army, and what the
// player can do there now. A press opens its screen.
class CtlWorldWarCityItem : public GameComponent {
 public:
  SCENE(Object, deployButton, waiting);
  SCENE(Button, lootButton);
  SCENE(Image, card, edge, window, cityNation, cityFav, ownerNation, ownerBroIcon, tsCheck);
  SCENE(Text, cityName, cityLv, owner, cityBonus, currentRank, tsNumber, deployTitle, deployCountdown,
        lootLeft, waitTime);
  SCENE(class CtlStars, stars);
  SCENE(Colour, special, great, plain, closed);
  ACTIONS(openCity, loot, changeFavStatus);

  void fill(const std::string& ucid);
  void eachFrame() override;

  void openCity();
  void loot();
  void changeFavStatus();

 private:
  void showOwner();
  void showAction();

  std::string ucid_;
};

}  // namespace game
