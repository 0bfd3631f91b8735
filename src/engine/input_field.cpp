#include "engine/input_field.h"

#include <SDL.h>
#include <glib.h>

#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/inside/direction.h"
#include "engine/inside/input.h"
#include "engine/markup.h"
#include "engine/owned.h"
#include "engine/scroll.h"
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
  for (const std::string_view end : {"\u2028", "\u2029"})  // line ends in text pasted from some programs
    for (size_t at; (at = kept.find(end)) != kept.npos;) kept.replace(at, end.size(), lines_ > 1 ? "\n" : "");
  return kept;
}

void InputField::setText(std::string_view text) {
  if (text == text_) return;
  text_ = limit_ > 0 ? cutUtf16(text, size_t(limit_)) : std::string(text);
  caret_ = anchor_ = text_.size();
  past_ = 0;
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
  past_ = 0;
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
  size_t end = from + added.size();
  if (isPage() && end > 0) end = page().after(end - 1);  // it may form one letter with what follows
  moveTo({end, follows_ || !added.empty()}, false);
  showCaret();
  if (added.size() < wanted.size()) object().fire("full");
}

void InputField::selectAll() {
  moveTo({text_.size(), true}, false);
  anchor_ = 0;
}

void InputField::moveTo(Page::Place place, bool select) {
  caret_ = place.byte;
  follows_ = place.follows;
  column_.reset();
  if (!select) anchor_ = caret_;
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
  const Page::Place here{caret_, follows_};
  const auto go = [&](Page::Place place) {
    moveTo(place, shift);
    showCaret();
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
    const bool leftward = isPage() ? page().lineOf(here).leftward : isLeftward(text_);
    const bool forward = (name == "right") != leftward;
    if (caret_ == anchor_ || shift) return go({next(forward), forward});
    go({forward ? std::max(caret_, anchor_) : std::min(caret_, anchor_), forward});
  } else if ((name == "up" || name == "down") && isPage()) {
    const float column = column_.value_or(page().caretAt(here));
    const auto& line = page().lineOf(here);
    go(page().placeAt({column, name == "up" ? line.top - 1 : line.bottom + 1}));
    column_ = column;
  } else if (name == "home" || name == "end") {
    const auto ends = isPage() ? page().endsOf(here) : std::pair(Page::Place{0}, Page::Place{text_.size()});
    go(name == "home" ? ends.first : ends.second);
  } else if (name == "backspace" || name == "delete") {
    if (caret_ == anchor_) caret_ = next(name == "delete");
    insert("");
  } else if (control && name == "a") {
    selectAll();
  } else if (control && (name == "c" || name == "x") && kind_ != Kind::secret) {
    SDL_SetClipboardText(selected().c_str());
    if (name == "x") insert("");
  } else if (control && name == "v") {
    if (const Owned<char, SDL_free> copied(SDL_GetClipboardText()); copied)
      insert(Owned<char, g_free>(g_utf8_make_valid(copied.get(), -1)).get());  // it may hold invalid UTF-8
  }
}

size_t InputField::next(bool forward) const {
  if (isPage()) return forward ? page().after(caret_) : page().before(caret_);
  return forward ? characterAfter(text_, caret_) : characterBefore(text_, caret_);
}

void InputField::edit() { input().edit(*this); }

std::pair<size_t, size_t> InputField::wordAt(size_t place) const {
  if (kind_ == Kind::secret) return {0, text_.size()};  // must not show where its words end
  const auto isLetter = [this](size_t at) {
    const auto letter = g_utf8_get_char_validated(text_.data() + at, gssize(text_.size() - at));
    return g_unichar_isalnum(letter) || g_unichar_ismark(letter);
  };
  size_t from = place, to = place;
  while (from > 0 && isLetter(characterBefore(text_, from))) from = characterBefore(text_, from);
  while (to < text_.size() && isLetter(to)) to = characterAfter(text_, to);
  return {from, to};
}

// A tap selects the whole of a number, a double click a word: typing then replaces it.
void InputField::pressed(Pointer pointer) {
  constexpr double soon = 0.5;  // seconds
  const double now = gameClock().realSeconds();
  const bool isAgain = edited() && now - pressedAt_ < soon && text_ == pressed_;
  const size_t before = caret_;
  pressedAt_ = now;
  pressed_ = text_;
  const auto place = placeAt(pointer);
  input().edit(*this);
  const auto [from, to] = wordAt(place.byte);
  const bool isDouble = isAgain && from <= before && before <= to;
  isTextChosen_ = kind_ == Kind::number || isDouble;
  if (kind_ == Kind::number) return selectAll();
  moveTo(isDouble ? Page::Place{to, true} : place, false);
  if (isDouble) anchor_ = from;
}
void InputField::dragged(Pointer pointer) {
  if (isTextChosen_) return;
  moveTo(placeAt(pointer), true);
  isDragged_ = isPage();
}

// Scrolls while the player drags a selection beyond the upper or lower edge: the farther, the faster.
void InputField::advance(double seconds) {
  if (!isDragged_) return;
  isDragged_ = edited() && pointer().down;
  const float half = object().inside().y / 2, at = isDragged_ ? pointerOn(object(), pointer()).y : 0;
  const float beyond = at - std::clamp(at, -half, half);
  if (beyond == 0) return;
  past_ = past() - beyond * 5 * float(seconds);
  dragged(pointer());
}

bool InputField::wheelBy(int steps) {
  if (!isPage() || page().height() <= object().inside().y) return false;
  past_ = past() - float(steps) * Scroll::wheelStep;
  return true;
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

const Page& InputField::page() const {
  auto& [of, page] = page_;
  const float width = object().inside().x;
  if (page.lines().empty() || of != std::tie(text_, look_, width)) {
    of = {text_, look_, width};
    page = layOutPage(text_, look_, width);
  }
  return page;
}

float InputField::past() const {
  return std::clamp(past_, 0.0f, std::max(0.0f, page().height() - object().inside().y));
}

void InputField::showCaret() {
  if (!isPage()) return;
  const auto& line = page().lineOf({caret_, follows_});
  past_ = std::min(line.top, std::max(past(), line.bottom - object().inside().y));
}

// The left end of a single line, from the field's middle. A text that is too long scrolls only as far as its
// caret needs, so that both taps of a double click find the same word.
float InputField::shift(float room) const {
  const float width = widthOf(seen(), look_);
  const bool leftward = isLeftward(text_);
  const Align align = look_.align != Align::start ? look_.align : leftward ? Align::right : Align::left;
  if (width <= room)
    return shift_ = align == Align::left ? -room / 2 : align == Align::right ? room / 2 - width : -width / 2;
  if (!edited()) return shift_ = leftward ? room / 2 - width : -room / 2;
  const float caret = carets().at(caret_);
  shift_ = std::clamp(shift_, room / 2 - width, -room / 2);
  return shift_ = std::clamp(shift_, -room / 2 - caret, room / 2 - caret);
}

Page::Place InputField::placeAt(const Pointer& pointer) const {
  const Vec2 point = pointerOn(object(), pointer), room = object().inside(), half = room * 0.5f;
  if (isPage())
    return page().placeAt({half.x + point.x, past() + half.y - std::clamp(point.y, -half.y, half.y)});
  const float at = point.x - shift(room.x);
  const auto& all = carets();
  return {std::ranges::min_element(all, {}, [&](const auto& caret) {
            return std::abs(caret.second - at);
          })->first};
}

namespace {

// Fills a box, which is given in units from the middle of the field's inside, y up.
void cover(const Canvas& canvas, const Rect& box, Colour colour) {
  const auto& place = canvas.insidePlace;
  colour.a *= canvas.opacity;
  const Painter::BandPoint ends[] = {{place({box.left, box.top}), place({box.left, box.bottom}), colour},
                                     {place({box.right, box.top}), place({box.right, box.bottom}), colour}};
  canvas.painter.band(ends);
}

constexpr Colour selection{0.35f, 0.6f, 0.95f, 0.5f};

}  // namespace

void InputField::draw(const Canvas& canvas) {
  const Vec2 room = canvas.inside, half = room * 0.5f;
  const auto& place = canvas.insidePlace;
  if (text_.empty() && !edited()) {
    if (hint_.empty()) return;
    const float height = lines_ > 1 ? std::min(room.y, measureText(hint_, look_, room.x).y) : room.y;
    canvas.painter.text(hint_, look_, {room.x, height}, place * Affine{1, 0, 0, 1, 0, (room.y - height) / 2},
                        hintColour_, canvas.opacity);
    return;
  }
  canvas.painter.clip({place({-half.x, half.y}), place(half), place({half.x, -half.y}), place(half * -1)});
  isPage() ? drawPage(canvas) : drawLine(canvas);
  canvas.painter.unclip();
}

// Draws the caret, which blinks.
void InputField::drawCaret(const Canvas& canvas, Vec2 at) const {
  if (std::fmod(gameClock().seconds(), 1.0) >= 0.6) return;
  const Vec2 half = canvas.inside * 0.5f;
  const float left = std::max(-half.x, std::min(at.x, half.x - 1.5f));  // blanks at the end may lie outside
  const float height = std::min(half.y, look_.size * 0.7f);
  cover(canvas, {left, at.y + height, left + 1.5f, at.y - height}, colour_);
}

void InputField::drawLine(const Canvas& canvas) const {
  const Vec2 room = canvas.inside;
  const float left = shift(room.x);
  if (edited() && caret_ != anchor_) {
    const auto [from, to] = std::minmax(carets().at(caret_), carets().at(anchor_));
    const float height = std::min(room.y / 2, look_.size * 0.7f);
    cover(canvas, {left + from, height, left + to, -height}, selection);
  }
  if (!text_.empty()) {
    const std::string text = seen();
    TextLook look = look_;
    look.wrap = false;
    look.align = Align::left;
    const float width = widthOf(text, look) + 1;
    canvas.painter.text(text, look, {width, room.y},
                        canvas.insidePlace * Affine{1, 0, 0, 1, left + width / 2, 0}, colour_,
                        canvas.opacity);
  }
  if (edited()) drawCaret(canvas, {left + carets().at(caret_), 0});
}

// Draws each line as a text of its own: then scrolling renders no new text, and typing only the lines that
// change.
void InputField::drawPage(const Canvas& canvas) const {
  const auto& all = page();
  const Vec2 room = canvas.inside, corner{-room.x / 2, room.y / 2 + past()};
  if (edited())
    for (const auto& box : all.boxes(std::min(caret_, anchor_), std::max(caret_, anchor_)))
      canvas.painter.box({corner.x + box.left, corner.y - box.top},
                         {corner.x + box.right, corner.y - box.bottom}, canvas.insidePlace, selection,
                         canvas.opacity);
  const auto middleOf = [&](const Page::Line& line) { return corner.y - (line.top + line.bottom) / 2; };
  for (const auto& line : all.lines()) {
    const float middle = middleOf(line), height = line.bottom - line.top;
    if (std::abs(middle) > (room.y + height) / 2) continue;
    TextLook look = look_;
    look.wrap = false;
    look.align = line.leftward ? Align::right : Align::left;
    const Vec2 own{room.x + look.size, height + look.size};  // in a smaller room the letters might shrink
    const float side = corner.x + line.begins + (line.leftward ? -own.x : own.x) / 2;
    canvas.painter.text(line.shown, look, own, canvas.insidePlace * Affine{1, 0, 0, 1, side, middle}, colour_,
                        canvas.opacity);
  }
  const Page::Place caret{caret_, follows_};
  if (edited()) drawCaret(canvas, {corner.x + all.caretAt(caret), middleOf(all.lineOf(caret))});
}

}  // namespace engine
