#pragma once

#include "engine/component.h"

namespace engine {

// The last tap that counted. It decides whether the next one may click: a double tap must not pay twice, nor
// hit something that has only just appeared under the finger.
class LastTap {
 public:
  void begin(Vec2 at, List<Object> found);
  void end();                        // called when the finger is lifted
  void done() { isDone_ = true; }    // called when it has clicked, or when the screen has changed since
  void forget() { found_.clear(); }  // called when it was a drag, or when the wheel has scrolled since

  // Whether a tap that begins now...
  bool isDouble() const;                                      // may be the second of a double tap
  bool isOnNew(Vec2 at) const;                                // hits something that has only just appeared
  bool isRepeated(Vec2 at, const List<Object>& click) const;  // would repeat the click
  bool isSameAction(const List<Object>& click) const;         // calls the same action as the last tap

 private:
  bool isWithin(double seconds) const;
  bool isGone() const;

  List<Object> found_;
  Vec2 at_;
  bool isDone_ = false;
  double endedAt_ = 0;
  int endedIn_ = 0;  // number of the frame
};

}  // namespace engine
