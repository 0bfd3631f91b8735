#include "engine/text.h"

#include "engine/inside/direction.h"

namespace engine {

COMPONENT(Text);
PROPERTIES(Text, {"text", &Text::setText}, {"textKey", &Text::setTextKey}, {"colour", &Text::setColour},
           {"fontSize", &Text::setFontSize}, {"bold", &Text::setBold}, {"serif", &Text::setSerif},
           {"align", &Text::setAlign}, {"top", &Text::setTop}, {"wrap", &Text::setWrap},
           {"edge", &Text::setEdge});

namespace {

std::function<std::string(std::string_view)>& source() {
  static std::function<std::string(std::string_view)> source;
  return source;
}

}  // namespace

void setTextSource(std::function<std::string(std::string_view key)> newSource) {
  source() = std::move(newSource);
}
std::string textOf(std::string_view key) {
  if (key.empty()) return {};  // templates may leave a text without words
  return source() ? source()(key) : std::string(key);
}

bool readValue(std::string_view text, Align& align) {
  constexpr std::pair<std::string_view, Align> sides[] = {
      {"left", Align::left}, {"centre", Align::centre}, {"right", Align::right}, {"start", Align::start}};
  const auto* side = std::ranges::find(sides, text, &std::pair<std::string_view, Align>::first);
  if (side == std::end(sides)) return false;
  align = side->second;
  return true;
}

void Text::setText(std::string_view text) {
  key_.clear();
  put(text);
}

void Text::setTextKey(std::string_view key) {
  key_ = key;
  put(textOf(key));
}

void Text::shown() {
  if (!key_.empty()) put(textOf(key_));
}

void Text::put(std::string_view text) {
  if (text == text_) return;
  text_ = text;
  natural_.reset();
  wrapped_.reset();
  layoutChanged();
}

void Text::setLook(const TextLook& look) {
  if (look == look_) return;
  look_ = look;
  natural_.reset();
  wrapped_.reset();
  layoutChanged();
}

namespace {
template <class Value>
TextLook with(TextLook look, Value TextLook::*part, Value value) {
  look.*part = value;
  return look;
}
}  // namespace
void Text::setFontSize(float size) { setLook(with(look_, &TextLook::size, size)); }
void Text::setBold(bool bold) { setLook(with(look_, &TextLook::bold, bold)); }
void Text::setSerif(bool serif) { setLook(with(look_, &TextLook::serif, serif)); }
void Text::setWrap(bool wrap) { setLook(with(look_, &TextLook::wrap, wrap)); }
void Text::setEdge(float width) { setLook(with(look_, &TextLook::edge, width)); }

Vec2 Text::measure(float width) const {
  if (!natural_) natural_ = measureText(text_, look_);
  if (width <= 0 || !look_.wrap || natural_->x <= width + 0.01f) return *natural_;
  if (!wrapped_ || wrappedAt_ != width) {
    wrapped_ = measureText(text_, look_, width);
    wrappedAt_ = width;
  }
  return *wrapped_;
}

bool Text::leftward() const { return isLeftward(readColourTags(text_).text); }
float Text::wantedHeight() const { return measure(std::max(1.0f, object().inside().x)).y; }

void Text::draw(const Canvas& canvas) {
  if (!text_.empty())
    canvas.painter.text(text_, look_, canvas.inside, canvas.insidePlace, colour_, canvas.opacity);
}

}  // namespace engine
