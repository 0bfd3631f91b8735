#include "ui/requirement.h"

#include "engine/text.h"
#include "ui/marks.h"
#include "ui/pictures.h"

namespace game {

COMPONENT(CtlRequirement);

void CtlRequirement::setThing(std::string_view picture, std::string_view name) {
  icon->setSprite(getSprite(picture));
  title->setText(name);
  title->show(!name.empty());
}

void CtlRequirement::set(std::string_view text, bool enough, std::string_view fullText) {
  full->show(!fullText.empty());
  full->setText(fullText);
  amount->setText(text);
  amount->setColour(enough ? enoughColour : shortColour);
  setCheck(*sign, enough);
}

}  // namespace game
