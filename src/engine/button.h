#pragma once

#include "engine/control.h"

namespace engine {

// Something to press. Its object also has an Image and, over it, a Text.
class Button : public Control {
 public:
  Button();

  bool usable() const { return usable_; }
  void setUsable(bool usable);

  // These act as the player's finger does, also on a hidden button. On an unusable one `press` and `click` do
  // nothing.
  ACTIONS(press, release, click);
  void press();
  void release();
  void click();

  void pressed(Pointer) override;
  void released(Pointer) override;
  Vec2 reach() const override;

 private:
  void shade(float shade);
  bool usable_ = true;
};

}  // namespace engine
