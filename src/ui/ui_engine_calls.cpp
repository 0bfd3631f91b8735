// What everybody asks of the screen, so that it stands on the hub itself.
#include "game/ui_engine.h"
#include "ui/popups.h"
#include "ui/toasts.h"

namespace game {

void UIEngine::toast(std::string_view text, std::string_view colour, double delay) {
  toasts->push(text, colour, delay);
}
void UIEngine::open(std::string_view screen) { popups->open(screen); }
void UIEngine::close() { popups->close(); }

}  // namespace game
