#pragma once

#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// What all views of a battle report show: who won, against whom, and what the player won or lost.
class ReportView : public GameComponent {
 public:
  SCENE(class CtlStars, battleStars);
  SCENE(Object, honor);
  SCENE(Text, result, honorNr, msgContent);
  SCENE(class LootLine, money, material, timeSand, civRes, gem);

  static bool isWon(const XSONObject& report, bool isAttack);

 protected:
  // `list` is the list that holds the report; `revenge` is the text key shown as the result when another
  // player has taken revenge.
  void showReport(std::string_view list, const XSONObject& report, bool isAttack,
                  const char* revenge = "RevengedTitle");

 private:
  void showLoot(const XSONObject& report, bool isAttack);
};

}  // namespace game
