#pragma once

#include <set>
#include <string>

#include "engine/component.h"

namespace engine {

class InputField;

// Turns what comes from a window, or from a test, into calls of components. Screen points are in the screen's
// units.
class Input {
 public:
  void endFrame();  // what holds for one frame only is over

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
  void edit(Ref<InputField> field);  // none ends the editing

  void forgetTap();

  void reset();

  const Pointer& pointer() const { return pointer_; }
  const std::vector<Touch>& touches() const { return touches_; }
  const std::set<std::string, std::less<>>& held() const { return held_; }

  // What the pointer finds there: the frontmost object that catches it, or a control close by; before it
  // those that only look.
  static std::vector<Object*> hitAt(Vec2 screen);

 private:
  void setAt(Vec2 at) { pointer_.at = {at.x, at.y, 0}; }
  void hover(const std::vector<Object*>& hit);
  bool isSecondTap(double seconds) const;
  bool isTappedGone() const;
  bool isSameDeed() const;
  void takeAmount();

  Pointer pointer_;
  std::vector<Touch> touches_;
  std::vector<int64_t> fingers_;  // of `touches_`
  int64_t pointing_ = 0;          // the one that is the pointer
  std::set<std::string, std::less<>> held_;
  Ref<InputField> edited_;

  // From pointer down until the release.
  List<Object> press_, click_, drag_;
  bool wantsDrags_ = false;  // what was pressed, so that no list moves instead
  List<Scroll> scrolls_;     // that could move, the nearest first
  Ref<Scroll> scrolling_;
  Ref<Object> amount_;  // in a list, until the finger has shown which of the two it means
  Vec2 downAt_;

  // The last tap, to know the second one of a double tap. That one is misled, and does not count, when the
  // first has clicked, or has changed what lies there. So is one that stops a list.
  List<Object> tapped_;  // what it found
  Vec2 tappedAt_;
  bool isDone_ = false;    // it has clicked, or the screen has changed since
  bool isMisled_ = false;  // the tap that is under way
  double releasedAt_ = 0;
  int releasedIn_ = 0;  // the frame
  List<Object> entered_;
};

Input& input();

// Tells an object's components, then runs what the scene gives to the event.
void tell(Object& object, Call call, const Pointer& pointer);

}  // namespace engine
