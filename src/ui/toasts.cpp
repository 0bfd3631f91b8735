#include "ui/toasts.h"

namespace game {
namespace {

constexpr double lasts = 1.5, fades = 1, fadesFast = 0.5;

// Returns false once the line has faded out.
bool age(Toasts::Line& line, double seconds, double fadeTime) {
  line.left -= seconds;
  line.opacity = std::clamp(1 + line.left / fadeTime, 0.0, 1.0);
  return line.opacity > 0;
}

}  // namespace

void Toasts::push(std::string_view text, Tone tone, double delay) {
  if (text.empty()) return;
  if (!queue_.empty() && queue_.front().text == text) return showFirst();
  queue_.push_back({std::string(text), tone, delay});
}

void Toasts::pushFast(std::string_view text) { list_.push_back({std::string(text), Tone::plain, lasts}); }

void Toasts::showFirst() {
  shown_ = true;
  line_ = {queue_.front().text, queue_.front().tone, lasts};
}

void Toasts::advance(double seconds) {
  std::erase_if(list_, [&](Line& line) { return !age(line, seconds, fadesFast); });
  if (queue_.empty()) return;
  if (!shown_) {
    if ((queue_.front().delay -= seconds) < 0) showFirst();
    return;
  }
  if (line_.left - seconds <= 0 && queue_.size() > 1) {  // the next one takes its place; only the last fades
    queue_.pop_front();
    showFirst();
  } else if (!age(line_, seconds, fades)) {
    queue_.pop_front();
    shown_ = false;
  }
}

}  // namespace game
