#pragma once

#include <string>
#include <string_view>

#include "game/hubs.h"

namespace game {

struct RequirementShown {
  std::string picture, name, amount;
  bool enough;
};

// What something takes: a picture, perhaps its name, an amount, and a sign whether the player has it.
//
//   <use template="Requirement" name="money" picture="money"/>      on paper
//   <use template="RequirementLine" name="wood"/>                   a line of its own, on a dark ground
//   money->set("1,200", has >= 1200);
//   wood->setThing("woodK", "Wood"); wood->set("3/5", false);
//   showRows<CtlRequirement>(needs, "RequirementLine", all);  // a std::vector<RequirementShown>
class CtlRequirement : public GameComponent {
 public:
  SCENE(Image, icon, sign);
  SCENE(Text, title, full, amount);
  SCENE(Colour, enoughColour, shortColour);

  void setThing(std::string_view picture, std::string_view name = "");
  // A reduced amount may follow the full one, which is struck out.
  void set(std::string_view text, bool enough, std::string_view fullText = "");
  void fill(const RequirementShown& need) {
    setThing(need.picture, need.name);
    set(need.amount, need.enough);
  }
};

}  // namespace game
