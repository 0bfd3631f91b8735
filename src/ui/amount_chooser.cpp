#include "ui/amount_chooser.h"

#include <algorithm>
#include <charconv>

#include "data/numbers.h"
#include "engine/input_field.h"
#include "engine/slider.h"
#include "ui/amount.h"
#include "ui/marks.h"

namespace game {

COMPONENT(AmountChooser);

void AmountChooser::setThing(std::string_view id) {
  if (thing_ == id) return;
  thing_ = id;
  reset();
}

void AmountChooser::setMost(int64_t most) {
  setRoom(most, 1);
  if (amount_ > free_ && !openEnd) number->edited() ? follow(free_) : take(free_);
}

void AmountChooser::setRoom(int64_t free, int64_t unit) {
  free_ = std::max<int64_t>(0, free);
  unit_ = unit;
}

void AmountChooser::setUsable(bool yes) {
  game::setUsable(*slider, yes);
  game::setUsable(*number, yes);
}

// A number counts while it is still being typed: the price follows, and a button that uses it works at the
// first tap.
void AmountChooser::eachFrame() {
  if (number->edited())
    if (const auto amount = typed()) follow(*amount);
  price->set(amount_ * priceOfOne_);
}

void AmountChooser::reset() {
  slider->setValue(0);
  set(0);
}

void AmountChooser::set(int64_t amount) {
  amount_ = amount;
  number->setText(grouped ? getNumberText(amount) : std::to_string(amount));
}

void AmountChooser::takeSlider() {
  if (number->edited()) return;  // while the player types, the slider follows the field
  if (unit_ < 1) return set(0);
  const auto share = float(free_) * slider->value();
  if (openEnd) return set(rounded(share / double(unit_)));  // may round up: `free_` is no limit
  set((roundsDown ? truncated(share) : rounded(share)) / unit_);
}

// Returns 0 for an empty field, nothing for what is not a number; clamps to the maximum, unless openEnd.
std::optional<int64_t> AmountChooser::typed() const {
  auto text = number->text();
  std::erase(text, ',');
  if (text.empty()) return 0;
  int64_t typed = 0;
  const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), typed);
  if (fault == std::errc::invalid_argument || end != text.data() + text.size()) return {};
  if (fault == std::errc::result_out_of_range) typed = text.starts_with('-') ? 0 : most();
  return std::clamp<int64_t>(typed, 0, openEnd ? std::max(typed, most()) : most());
}

void AmountChooser::takeNumber() {
  if (const auto amount = typed()) take(*amount);
}

void AmountChooser::take(int64_t amount) {
  set(amount);
  follow(amount);
}

void AmountChooser::follow(int64_t amount) {
  amount_ = amount;
  slider->setValue(free_ > 0 ? double(amount_ * unit_) / double(free_) : 0);
}

}  // namespace game
