#include "ui/text_bar.h"

#include "engine/image.h"
#include "engine/text.h"

namespace game {

COMPONENT(TextBar);

void TextBar::set(double part, std::string_view text) {
  filled->setFill(part);
  words->setText(text);
}

}  // namespace game
