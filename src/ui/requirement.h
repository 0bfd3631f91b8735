#pragma once

#include <string>
#include <string_view>

#include "game/hubs.h"

namespace game {

// What something takes: a picture, an amount, and a sign whether the player has it.
class CtlRequirement : public GameComponent {
 public:
  SCENE(Image, icon, sign);
  SCENE(Text, full, amount);
  SCENE(std::string, picture);
  SCENE(Colour, enoughColour, shortColour);

  void created() override;
  // A reduced amount may follow the full one, which is struck out.
  void set(std::string_view text, bool enough, std::string_view fullText = "");
};

}  // namespace game
