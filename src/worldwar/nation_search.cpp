#include <algorithm>
#include <cctype>

#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/text.h"
#include "rules/city_lists.h"
#include "rules/city_war.h"
#include "ui/pictures.h"

namespace game {
namespace {

// The player types the two letters of a nation, and sees its cities.
class CtlWWSearchNationUI : public GameComponent {
 public:
  SCENE(InputField, nationInput);
  SCENE(Image, nationIcon);
  SCENE(Text, nationName);
  ACTIONS(preview, search);

  void shown() override {
    nationInput->setText("");  // the field holds only two letters: old ones would leave no room
    preview();
  }
  void preview();
  void search();

 private:
  std::string nation() const;
};
COMPONENT(CtlWWSearchNationUI);

std::string CtlWWSearchNationUI::nation() const {
  auto code = nationInput->text();
  std::ranges::transform(code, code.begin(), [](unsigned char letter) { return char(std::toupper(letter)); });
  return code;
}

void CtlWWSearchNationUI::preview() {
  const auto code = nation();
  const bool isKnown = i->cityLists->isCountryMajorCitiesExist(code);
  nationIcon->setSprite(isKnown ? getSprite(code) : "nobody");
  nationName->setText(isKnown ? text(code) : "- -");
}

void CtlWWSearchNationUI::search() {
  if (!i->cityLists->isCountryMajorCitiesExist(nation())) return u->say("NationDataDoesntExist", Tone::bad);
  i->cityWar->openList("nation", nation());
  u->close("searchNationUI");
}

}  // namespace
}  // namespace game
