#include "ui/amount.h"

#include "data/numbers.h"
#include "engine/image.h"
#include "engine/text.h"
#include "ui/pictures.h"

namespace game {

COMPONENT(Amount);

void Amount::set(int64_t amount) {
  number->setText(getNumberText(amount));
  show(amount != 0 || showsNone);
}

void Amount::set(std::string_view picture, int64_t amount) {
  icon->setSprite(getSprite(picture));
  set(amount);
}

}  // namespace game
