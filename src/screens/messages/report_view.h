#pragma once

#include <string_view>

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
  // `list` is where the report stands, `revenge` the key of what a revenge on the player is called.
  void showReport(std::string_view list, const XSONObject& report, bool isAttack,
                  const char* revenge = "RevengedTitle");

 private:
  void showLoot(const XSONObject& report, bool isAttack);
};

}  // namespace game
