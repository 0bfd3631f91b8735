#pragma once

#include "engine/control.h"

namespace engine {

struct AnimationState;
struct AnimationSet;

// Plays the states of an animation set on its object: a window that grows as it opens, a hint that pulses.
// The sets are defined in assets/animations.xml.
class Animation : public Control {
 public:
  ACTIONS(play, restart);

  void setStates(std::string_view set);  // starts the first state of the set

  void play(std::string_view state);  // does nothing if that is the current state
  void restart(std::string_view state);
  const std::string& state() const;  // name of the current state, also after its end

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
