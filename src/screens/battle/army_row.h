#pragma once

#include "game/hubs.h"
#include "rules/opponents.h"

namespace game {

// Units of one kind that stand against the player: how many, and what one of them is worth.
class CtlBattleIntelItem : public GameComponent {
 public:
  SCENE(class ItemTile, tile);
  SCENE(class CtlStars, stars);
  SCENE(Text, unitName, count, health, atk);
  SCENE(Colour, none, lent);  // how a kind without units reads, and the ground of a lent army

  void created() override;
  void fill(const Opponents::Defenders& units);

 private:
  Colour words_, ground_;  // of all others
};

}  // namespace game
