#include "city/status_panel.h"

#include "engine/image.h"
#include "engine/text.h"
#include "engine/utf16.h"

namespace game {

COMPONENT(StatusPanel);

void StatusPanel::update(const std::string& text, float done) {
  write(text, true);
  if (process) process->setFill(done);
}

void StatusPanel::rest(const std::string& text) { write(text, false); }

void StatusPanel::write(const std::string& text, bool runs) {
  countdown->setText(text);
  countdown->setColour(runs ? Colour{} : quietText);
  get<engine::Image>()->setTint(runs ? Colour{} : quietPlate);
  const auto length = engine::utf16Length(text);
  object().setSize({length >= 16 ? 10 * float(length) + 30 : 180, 30});
  if (process) process->show(runs);
}

}  // namespace game
