#include "city/status_panel.h"

#include "engine/image.h"
#include "engine/text.h"
#include "engine/utf16.h"

namespace game {

COMPONENT(StatusPanel);

void StatusPanel::update(const std::string& text, float done) {
  countdown->setText(text);
  const auto length = engine::utf16Length(text);
  object().setSize({length >= 16 ? 10 * float(length) + 30 : 180, 30});
  if (process) process->setFill(done);
}

}  // namespace game
