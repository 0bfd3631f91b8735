#pragma once

#include <string>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// One side of a battle for a city: the player and the army. A winner's row is green, a loser's is faded.
class CtlWWFighter : public GameComponent {
 public:
  SCENE(Image, nation, broIcon);
  SCENE(Text, who, broName, result);
  SCENE(Object, army);
  SCENE(Colour, plain, winner, loser);

  enum class State { waiting, won, lost };
  // `player` is a public record, `units` is the army.
  void fill(const XSONObject& player, const XSONObject& units, State state);
};

// An army in small tiles, one for each kind of units that is in it.
void showArmy(const Ref<Object>& row, const XSONObject& units);

// A player's rank in the battles for a city: the score, and what it will bring.
struct CityRank {
  int64_t place = 0;
  std::string uuid;
  XSONObject record;  // {score, data}
};
class CtlWWBattleItem : public GameComponent {
 public:
  SCENE(Text, rank, playerName, broName, points, moneyNr, materialNr, tsNr, civResNr, boxNr);
  SCENE(Image, medal, nation, broIcon);
  SCENE(Object, own);

  void fill(const CityRank& entry);
};

}  // namespace game
