#pragma once

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// What is told of a battle wherever it is told: who won, against whom, and what it brought or cost the
// player.
class ReportView : public GameComponent {
 public:
  SCENE(class CtlStars, battleStars);
  SCENE(Object, honor);
  SCENE(Text, result, honorNr, msgContent);
  SCENE(class LootLine, money, material, timeSand, civRes, gem);

  static bool isWon(const XSONObject& report, bool isAttack);

 protected:
  // `revenge` is the key of what a revenge on the player is called.
  void showReport(const XSONObject& report, bool isAttack, const char* revenge = "RevengedTitle");

 private:
  void showLoot(const XSONObject& report, bool isAttack);
};

}  // namespace game
