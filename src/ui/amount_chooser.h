#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "game/hubs.h"

namespace game {

// Lets the player choose an amount, by a slider or by typing a number. Slider, number and price (if one is
// set) follow each other.
//
//   <use template="AmountChooser" name="count" price="money"/>
//   count->setThing(scroll);  // the choice starts anew for another id
//   count->setMost(owned);
//   count->setPrice(25);  // of one
//   sell(count->amount());
class AmountChooser : public GameComponent {
 public:
  SCENE(Slider, slider);
  SCENE(InputField, number);
  SCENE(class Amount, price);
  SCENE(bool, openEnd);     // typed numbers may exceed the slider's maximum
  SCENE(bool, roundsDown);  // half of 7 gives 3; else rounds to the nearest
  SCENE(bool, grouped);     // with separators: 1,112,228
  ACTIONS(takeSlider, takeNumber);

  void setThing(std::string_view id);
  void setMost(int64_t most);  // lowers a higher choice to `most`, unless openEnd
  // For units: `free` is the free population, `unit` what one of them takes of it.
  void setRoom(int64_t free, int64_t unit);
  void setPrice(int64_t ofOne) { priceOfOne_ = ofOne; }
  void setUsable(bool yes);
  void eachFrame() override;

  int64_t amount() const { return amount_; }
  void reset();

  void takeSlider();
  void takeNumber();

 private:
  int64_t most() const { return unit_ > 0 ? free_ / unit_ : 0; }
  std::optional<int64_t> typed() const;
  void set(int64_t amount);
  void take(int64_t amount);
  void follow(int64_t amount);  // sets amount and slider, but leaves the field alone

  int64_t free_ = 0, unit_ = 0, amount_ = 0, priceOfOne_ = 0;
  std::string thing_;
};

}  // namespace game
