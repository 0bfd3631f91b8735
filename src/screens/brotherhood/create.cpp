#include <numeric>

#include "data/database.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/random.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "ui/marks.h"
#include "ui/requirement.h"
#include "ui/rows.h"
#include "ui/wait.h"

namespace game {
namespace {

constexpr int icons = 22;

std::string iconName(int number) { return "bro" + std::to_string(number); }

// The form to found a brotherhood: its name, crest and description.
class CtlBroCreateUI : public GameComponent {
 public:
  SCENE(InputField, broName, broDesc);
  SCENE(Image, broIcon, broNation);
  SCENE(Object, iconList);
  SCENE(CtlRequirement, price);
  SCENE(Button, createButton);
  ACTIONS(createBrotherhood, tellLimit);

  void eachFrame() override;
  void createBrotherhood();
  void tellLimit() { u->say("NameMax18", Tone::bad); }

  int icon = int(engine::chance().whole(1, icons));  // at random, but never the last one
};
COMPONENT(CtlBroCreateUI);

// A crest to choose.
class CtlBroIcon : public GameComponent {
 public:
  SCENE(CtlBroCreateUI, createPage);
  SCENE(Image, picture);
  ACTIONS(choose);

  void fill(int number) {
    number_ = number;
    picture->setSprite(iconName(number));
    setChosen(*get<Image>(), createPage->icon == number);
  }
  void choose() { createPage->icon = number_; }

 private:
  int number_ = 0;
};
COMPONENT(CtlBroIcon);

void CtlBroCreateUI::eachFrame() {
  broIcon->setSprite(iconName(icon));
  broNation->setSprite(i->d->db["playerInfo"]["nation"].str());
  const auto needed = i->brotherhood->getBrotherhoodCreatePrice();
  const bool enough = i->d->db["playerInfo"]["material"]["curPoints"].n() >= needed;
  price->set(getNumberText(needed), enough);
  setUsable(*createButton, enough);
  std::array<int, icons> numbers;
  std::iota(numbers.begin(), numbers.end(), 1);
  showRows<CtlBroIcon>(iconList, "BroIcon", numbers);
}

void CtlBroCreateUI::createBrotherhood() {
  const auto name = censorInput(broName->text());
  const bool quoted = (broName->text() + broDesc->text()).find('"') != std::string::npos;
  if (name.empty() || quoted) return u->say(name.empty() ? "BroNameInput" : "InputIllegalQuote", Tone::bad);
  if (broDesc->text().empty()) u->say("BroDescNeed", Tone::bad);  // only a hint: the description may be empty
  if (!i->brotherhood->createBrotherhood(name, iconName(icon), censorInput(broDesc->text()))) return;
  u->wait->until("brotherhoodCreate");
  u->close();  // the form keeps what the player has typed
}

}  // namespace
}  // namespace game
