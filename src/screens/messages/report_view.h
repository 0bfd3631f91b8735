#pragma once

#include "game/hubs.h"
#include "rules/reports.h"

namespace game {

// What is told of a battle wherever it is told: who won, against whom, and what it brought or cost the
// player.
class ReportView : public GameComponent {
 public:
  SCENE(class CtlStars, battleStars);
  SCENE(Object, honor);
  SCENE(Text, result, honorNr, msgContent);
  SCENE(class LootLine, money, material, timeSand, civRes, gem);

  static bool isWon(const XSONObject& report, Reports::Side side);

 protected:
  void showReport(const XSONObject& report, Reports::Side side);

 private:
  void showLoot(const XSONObject& report, bool isAttack);
};

}  // namespace game
