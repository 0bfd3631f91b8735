#pragma once

#include "engine/component.h"

namespace engine {

// The last tap that counted, by which the next one is judged. Whoever taps again so soon means what he saw at
// first: he neither pays twice, nor for what has only just come under his finger.
class LastTap {
 public:
  void begin(Vec2 at, List<Object> found);
  void end();                        // the finger is lifted
  void done() { isDone_ = true; }    // it has clicked, or the screen has changed since
  void forget() { found_.clear(); }  // it was none, or the wheel has turned since

  // Whether one that begins now...
  bool isDouble() const;                                      // is the second of a double tap
  bool isOnNew(Vec2 at) const;                                // finds what nobody has seen yet
  bool isRepeated(Vec2 at, const List<Object>& click) const;  // clicks a second time
  bool isSameDeed(const List<Object>& click) const;           // does the same, as the crosses of two windows

 private:
  bool isWithin(double seconds) const;
  bool isGone() const;

  List<Object> found_;
  Vec2 at_;
  bool isDone_ = false;
  double endedAt_ = 0;
  int endedIn_ = 0;  // the frame
};

}  // namespace engine
