#pragma once

#include <string>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// One side of a battle for a city: who it is, and with whom he came. A winner stands on green, a loser fades.
class CtlWWFighter : public GameComponent {
 public:
  SCENE(Image, nation, broIcon);
  SCENE(Text, who, broName, result);
  SCENE(Object, army);
  SCENE(Colour, plain, winner, loser);

  enum class State { waiting, won, lost };
  // A player's public record, and the units that he leads.
  void fill(const XSONObject& player, const XSONObject& units, State state);
};

// An army in small tiles, one for each kind of units that is in it.
void showArmy(const Ref<Object>& row, const XSONObject& units);

// Somebody's place in the battles for a city: his points, and what they will bring him.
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
