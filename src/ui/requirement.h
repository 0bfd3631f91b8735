#pragma once

#include <string>
#include <string_view>

#include "game/hubs.h"

namespace game {

struct RequirementShown {
  std::string picture, name, amount;
  bool enough;
};

// One requirement: a picture, a name if given, an amount, and a sign that tells whether the player meets it.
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
  // `fullText`: the amount before a reduction, shown struck out.
  void set(std::string_view text, bool enough, std::string_view fullText = "");
  void fill(const RequirementShown& need) {
    setThing(need.picture, need.name);
    set(need.amount, need.enough);
  }
};

}  // namespace game
