#pragma once

#include "engine/control.h"

namespace engine {

struct AnimationState;
struct AnimationSet;

// Lays a state of its set over its object: a window that grows as it opens, a hint that pulses. The sets
// stand in assets/animations.xml.
class Animation : public Control {
 public:
  ACTIONS(play, restart);

  void setStates(std::string_view set);  // begins with the first

  void play(std::string_view state);  // nothing while that is the state
  void restart(std::string_view state);
  const std::string& state() const;  // also when it has run out

  void shown() override;
  void advance(double seconds) override;

 private:
  void begin(const AnimationState& state);
  void lay() const;

  const AnimationSet* set_ = nullptr;
  const AnimationState* state_ = nullptr;
  double time_ = 0;
  bool over_ = true;
};

}  // namespace engine
