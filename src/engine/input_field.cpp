#include "engine/input_field.h"

#include <SDL.h>

#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/inside/direction.h"
#include "engine/inside/input.h"
#include "engine/markup.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "engine/utf16.h"

namespace engine {

COMPONENT(InputField);
PROPERTIES(InputField, {"text", &InputField::setText}, {"hint", &InputField::setHint},
           {"hintKey", &InputField::setHintKey}, {"limit", &InputField::setLimit},
           {"kind", &InputField::setKind}, {"lines", &InputField::setLines},
           {"usable", &InputField::setUsable}, {"colour", &InputField::setColour},
           {"hintColour", &InputField::setHintColour}, {"fontSize", &InputField::setFontSize},
           {"bold", &InputField::setBold}, {"align", &InputField::setAlign}, {"edited"}, {"full"},
           {"entered"});

bool readValue(std::string_view text, InputField::Kind& kind) {
  if (text != "any" && text != "number" && text != "secret") return false;
  kind = text == "any"      ? InputField::Kind::any
         : text == "number" ? InputField::Kind::number
                            : InputField::Kind::secret;
  return true;
}

bool InputField::edited() const { return input().edited().orNull() == this; }

std::string InputField::allowed(std::string_view text) const {
  std::string kept;
  for (const char c : text) {
    if (kind_ == Kind::number ? c < '0' || c > '9'
                              : static_cast<unsigned char>(c) < 32 && (c != '\n' || lines_ <= 1))
      continue;
    kept += c;
  }
  return kept;
}

void InputField::setText(std::string_view text) {
  if (text == text_) return;
  text_ = limit_ > 0 ? cutUtf16(text, size_t(limit_)) : std::string(text);
  caret_ = anchor_ = text_.size();
}

void InputField::type(std::string_view text) {
  const auto wanted = allowed(text);
  setText(wanted);
  object().fire("edited");
  if (text_.size() < wanted.size()) object().fire("full");
}

void InputField::setHintKey(std::string_view key) {
  hintKey_ = key;
  hint_ = textOf(key);
}
void InputField::shown() {
  if (!hintKey_.empty()) hint_ = textOf(hintKey_);
}

void InputField::setLimit(int limit) {
  limit_ = limit;
  if (limit > 0) setText(cutUtf16(text_, size_t(limit)));
}

void InputField::setUsable(bool usable) {
  usable_ = usable;
  if (!usable && edited()) input().edit(nullptr);
}
void InputField::hidden() {
  if (edited()) input().edit(nullptr);
}

// --- editing

void InputField::insert(std::string_view text) {
  const size_t from = std::min(caret_, anchor_), to = std::max(caret_, anchor_);
  const std::string before = text_.substr(0, from), after = text_.substr(to);
  const std::string wanted = allowed(text);
  std::string added = wanted;
  if (limit_ > 0) {
    const size_t others = utf16Length(before) + utf16Length(after);
    added = cutUtf16(added, size_t(limit_) > others ? size_t(limit_) - others : 0);
  }
  text_ = before + added + after;
  caret_ = anchor_ = from + added.size();
  if (added.size() < wanted.size()) object().fire("full");
}

void InputField::selectAll() {
  anchor_ = 0;
  caret_ = text_.size();
}

void InputField::moveTo(size_t place, bool select) {
  caret_ = place;
  if (!select) anchor_ = place;
}

namespace {

void collectFields(const Object& object, List<InputField>& fields) {
  if (!object.isOn()) return;
  if (const auto field = object.maybe<InputField>(); field && field->usable()) fields.push_back(field);
  for (const auto& child : object.below()) collectFields(*child, fields);
}

}  // namespace

Ref<InputField> InputField::neighbour(int way) const {
  const auto isLayer = [](const Object& object) { return bool(object.maybe<Layer>()); };
  auto form = object().parent();
  while (!isLayer(*form) && form->parent() && !isLayer(*form->parent())) form = form->parent();
  List<InputField> fields;
  collectFields(*form, fields);
  const auto at = std::ranges::find(fields, Ref<const InputField>(*this)) - fields.begin() + way;
  return at >= 0 && at < std::ssize(fields) ? fields[size_t(at)] : nullptr;
}

void InputField::key(std::string_view name, bool control, bool shift) {
  const auto selected = [&] {
    return text_.substr(std::min(caret_, anchor_), std::max(caret_, anchor_) - std::min(caret_, anchor_));
  };
  if (name == "return") {
    if (lines_ > 1) return insert("\n");
    input().edit(nullptr);
    object().fire("entered");
  } else if (name == "tab") {
    const auto field = neighbour(shift ? -1 : 1);
    input().edit(field);
    if (field) field->selectAll();
  } else if (name == "left" || name == "right") {
    const bool forward = (name == "right") != isLeftward(text_);
    moveTo(forward ? characterAfter(text_, caret_) : characterBefore(text_, caret_), shift);
  } else if (name == "home" || name == "end") {
    moveTo(name == "home" ? 0 : text_.size(), shift);
  } else if (name == "backspace" || name == "delete") {
    if (caret_ == anchor_)
      caret_ = name == "delete" ? characterAfter(text_, caret_) : characterBefore(text_, caret_);
    insert("");
  } else if (control && name == "a") {
    selectAll();
  } else if (control && (name == "c" || name == "x") && kind_ != Kind::secret) {
    SDL_SetClipboardText(selected().c_str());
    if (name == "x") insert("");
  } else if (control && name == "v") {
    if (char* copied = SDL_GetClipboardText()) {
      insert(copied);
      SDL_free(copied);
    }
  }
}

void InputField::edit() { input().edit(*this); }

void InputField::pressed(Pointer pointer) {
  const bool first = !edited();
  input().edit(*this);
  if (kind_ == Kind::number && first)
    selectAll();  // what is typed takes its place
  else
    moveTo(placeAt(pointer), false);
}
void InputField::dragged(Pointer pointer) {
  if (kind_ != Kind::number) moveTo(placeAt(pointer), true);
}

// --- drawing

std::string InputField::seen() const {
  if (kind_ != Kind::secret) return literal(text_);
  std::string dots;
  for (size_t at = 0; at < text_.size(); at = characterAfter(text_, at)) dots += "•";
  return dots;
}

namespace {

float widthOf(const std::string& text, TextLook look) {
  look.wrap = false;
  return text.empty() ? 0 : measureText(text, look).x;
}

}  // namespace

const std::map<size_t, float>& InputField::carets() const {
  auto& [of, places] = carets_;
  const auto now = std::tie(text_, kind_, look_);
  if (!places.empty() && of == now) return places;
  of = now;
  places.clear();
  size_t at = 0;
  for (const float place : caretPlaces(seen(), look_)) {
    places[at] = place;
    at = characterAfter(text_, at);
  }
  return places;
}

// Where the left end of a single line stands, from the middle: a text too long for the room shows its caret.
float InputField::shift(float room) const {
  const float width = widthOf(seen(), look_);
  const bool leftward = isLeftward(text_);
  const Align align = look_.align != Align::start ? look_.align : leftward ? Align::right : Align::left;
  if (width <= room)
    return align == Align::left ? -room / 2 : align == Align::right ? room / 2 - width : -width / 2;
  const float beginning = leftward ? room / 2 - width : -room / 2;
  if (!edited()) return beginning;
  const float caret = carets().at(caret_);
  return std::clamp(beginning, -room / 2 - caret, room / 2 - caret);
}

size_t InputField::placeAt(const Pointer& pointer) const {
  if (lines_ > 1) return text_.size();
  const float at = pointerOn(object(), pointer).x - shift(object().inside().x);
  const auto& all = carets();
  return std::ranges::min_element(all, {}, [&](const auto& caret) { return std::abs(caret.second - at); })
      ->first;
}

void InputField::draw(const Canvas& canvas) {
  const bool active = edited(), empty = text_.empty();
  const auto whole = [&](const std::string& text, Colour colour) {  // several lines begin at the top
    const Vec2 all = canvas.inside;
    const float height = lines_ > 1 ? std::min(all.y, measureText(text, look_, all.x).y) : all.y;
    canvas.painter.text(text, look_, {all.x, height},
                        canvas.insidePlace * Affine{1, 0, 0, 1, 0, (all.y - height) / 2}, colour,
                        canvas.opacity);
  };
  if (empty && !active) {
    if (!hint_.empty()) whole(hint_, hintColour_);
    return;
  }
  if (lines_ > 1) return whole(seen() + (active ? "|" : ""), colour_);
  const Vec2 room = canvas.inside, half = room * 0.5f;
  const auto& place = canvas.insidePlace;
  const float left = shift(room.x);
  const auto box = [&](float from, float to, Colour colour) {
    const float height = std::min(half.y, look_.size * 0.7f);
    colour.a *= canvas.opacity;
    const Painter::BandPoint ends[] = {{place({from, height}), place({from, -height}), colour},
                                       {place({to, height}), place({to, -height}), colour}};
    canvas.painter.band(ends);
  };
  canvas.painter.clip({place({-half.x, half.y}), place(half), place({half.x, -half.y}), place(half * -1)});
  if (active && caret_ != anchor_) {
    const auto [from, to] = std::minmax(carets().at(caret_), carets().at(anchor_));
    box(left + from, left + to, {0.35f, 0.6f, 0.95f, 0.5f});
  }
  if (!empty) {
    const std::string text = seen();
    TextLook look = look_;
    look.wrap = false;
    look.align = Align::left;
    const float width = widthOf(text, look) + 1;
    canvas.painter.text(text, look, {width, room.y}, place * Affine{1, 0, 0, 1, left + width / 2, 0}, colour_,
                        canvas.opacity);
  }
  if (active && std::fmod(gameClock().seconds(), 1.0) < 0.6) {
    const float at = std::min(left + carets().at(caret_), half.x - 1.5f);
    box(at, at + 1.5f, colour_);
  }
  canvas.painter.unclip();
}

}  // namespace engine
