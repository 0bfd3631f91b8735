// Shortcuts on the hub itself, for what most code asks of the screen.
#include "data/lng_manager.h"
#include "game/hubs.h"
#include "ui/popups.h"
#include "ui/toasts.h"

namespace game {

void UIEngine::say(std::string_view key, Tone tone, double delay) { say(key, {}, tone, delay); }
void UIEngine::say(std::string_view key, std::initializer_list<std::string> values, Tone tone, double delay) {
  toast(hubs().i->lng->getLocalizedText(key, values), tone, delay);
}
void UIEngine::toast(std::string_view text, Tone tone, double delay) { toasts->push(text, tone, delay); }
void UIEngine::open(std::string_view screen) { popups->open(screen); }
void UIEngine::openOver(std::string_view panel) { popups->openOver(panel); }
void UIEngine::close() { popups->close(); }
void UIEngine::close(std::string_view name) { popups->close(name); }
void UIEngine::ask(std::string_view text, const engine::Receiver* asker, std::function<void()> yes) {
  popups->ask(text, asker, std::move(yes));
}

}  // namespace game
