#pragma once

#include <set>
#include <string>

#include "engine/component.h"
#include "engine/inside/last_tap.h"

namespace engine {

class InputField;

// Turns the input events of a window, or of a test, into calls of components. Points are in screen units.
class Input {
 public:
  void endFrame();  // resets what holds for one frame only

  void pointerMoved(Vec2 at);
  void pointerDown(Vec2 at);
  void pointerUp(Vec2 at);
  void wheel(Vec2 at, int steps);

  void fingerDown(int64_t finger, Vec2 at);
  void fingerMoved(int64_t finger, Vec2 at);
  void fingerUp(int64_t finger, Vec2 at);

  void keyDown(std::string_view name, bool control, bool shift);
  void keyUp(std::string_view name);
  void typed(std::string_view text);

  Ref<InputField> edited() const { return edited_; }
  void edit(Ref<InputField> field);  // an empty Ref ends the editing

  void forgetTap();

  void reset();

  const Pointer& pointer() const { return pointer_; }
  const std::vector<Touch>& touches() const { return touches_; }
  const std::set<std::string, std::less<>>& held() const { return held_; }

 private:
  void setAt(Vec2 at) { pointer_.at = {at.x, at.y, 0}; }
  void hover(const std::vector<Object*>& hit);
  std::vector<Object*> touch(Vec2 at);
  bool stopLists(const std::vector<Object*>& hit);
  void delayPress();
  void pressDelayed();

  Pointer pointer_;
  std::vector<Touch> touches_;
  std::vector<int64_t> fingers_;  // ids of the fingers in `touches_`
  int64_t pointing_ = 0;          // id of the finger that is the pointer
  std::set<std::string, std::less<>> held_;
  Ref<InputField> edited_;

  // These hold from pointer down until the release.
  List<Object> press_, click_, drag_;
  bool wantsDrags_ = false;  // what was pressed reacts to drags: no list scrolls
  List<Scroll> scrolls_;     // the lists around what was pressed, the innermost first
  Ref<Scroll> scrolling_;
  Ref<Object> delayed_;  // a pressed slider or number field, until it is clear that the list is not meant
  Vec2 downAt_;
  bool clicksNothing_ = false;  // this tap has stopped a list, or follows the last one too soon

  LastTap last_;
  List<Object> entered_;
};

Input& input();

}  // namespace engine
