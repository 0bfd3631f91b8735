#pragma once

#include "game/hubs.h"
#include "rules/opponents.h"

namespace game {

// A row of the defending army: how many units of one kind there are, and the attributes of one of them.
class CtlBattleIntelItem : public GameComponent {
 public:
  SCENE(class ItemTile, tile);
  SCENE(class CtlStars, stars);
  SCENE(Text, unitName, count, health, atk);
  SCENE(Colour, none, lent);  // text colour of a kind without units; background of a lent army

  void created() override;
  void fill(const Opponents::Defenders& units);

 private:
  Colour textColour_, plateTint_;  // colours of all other rows
};

}  // namespace game
