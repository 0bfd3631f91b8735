#include "ui/requirement.h"

#include "engine/text.h"
#include "ui/marks.h"

namespace game {

COMPONENT(CtlRequirement);

void CtlRequirement::created() { icon->setSprite(picture); }

void CtlRequirement::set(std::string_view text, bool enough, std::string_view fullText) {
  full->show(!fullText.empty());
  full->setText(fullText);
  amount->setText(text);
  amount->setColour(enough ? enoughColour : shortColour);
  setCheck(*sign, enough);
}

}  // namespace game
