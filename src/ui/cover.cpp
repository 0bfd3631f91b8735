#include "ui/cover.h"

#include "data/times.h"
#include "engine/image.h"
#include "engine/text.h"

namespace game {

COMPONENT(Cover);

void Cover::lock(std::string_view why) { cover("lock", why); }

void Cover::waitForPalace(int64_t level) { lock(text("LvOf", {text("Palace"), std::to_string(level)})); }

void Cover::rest(int64_t left) { rest(getCountdownText(left)); }

void Cover::rest(std::string_view why) { cover("clock", why); }

void Cover::cover(std::string_view picture, std::string_view why) {
  sign->setSprite(picture);
  reason->setText(why);
  show();
}

}  // namespace game
