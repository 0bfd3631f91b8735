#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "game/hubs.h"

namespace game {

// How many of something: a slider over all that there may be, and a field for the number. Each follows the
// other, and so does the price, if one is set.
//
//   <use template="AmountChooser" name="count" price="money"/>
//   count->setThing(scroll);  // another one begins at the start again
//   count->setMost(owned);
//   count->setPrice(25);  // of one
//   sell(count->amount());
class AmountChooser : public GameComponent {
 public:
  SCENE(Slider, slider);
  SCENE(InputField, number);
  SCENE(class Amount, price);
  SCENE(bool, openEnd);     // a typed number may be more than the slider reaches
  SCENE(bool, roundsDown);  // half of 7 is 3; else the nearest
  SCENE(bool, grouped);     // 1,112,228
  ACTIONS(takeSlider, takeNumber);

  void setThing(std::string_view id);
  void setMost(int64_t most);  // when there are fewer than were chosen, it is all of them
  // Of units, each of which takes some of the free population.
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
  void follow(int64_t amount);  // the field stays as it is being typed

  int64_t free_ = 0, unit_ = 0, amount_ = 0, priceOfOne_ = 0;
  std::string thing_;
};

}  // namespace game
