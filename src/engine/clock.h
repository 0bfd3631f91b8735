#pragma once

#include <atomic>
#include <cstdint>

namespace engine {

// Seconds since the machine was started. They go on while it sleeps, and nobody can set them.
double lastingSeconds();

// Milliseconds since 1970 as their owner wants them: true, faster, or standing still until moved.
// Any thread may read.
class Clock {
 public:
  Clock();

  int64_t now() const;

  void setRate(double timesAsFast);
  void stop() { setRate(0); }
  void advance(int64_t milliseconds) { offset_ += milliseconds; }

 private:
  std::atomic<int64_t> offset_;  // what `now` was when the rate was set
  std::atomic<int64_t> since_;   // true time then
  std::atomic<double> rate_{1};
};

// The time of the scene: frames, fixed steps and how fast they follow each other. Main thread only.
class GameClock {
 public:
  static constexpr double fixedStep = 0.02;

  double frameTime() const { return frameTime_; }          // since the last frame, scaled
  double realFrameTime() const { return realFrameTime_; }  // the same, unscaled
  double seconds() const { return seconds_; }              // since the start, scaled
  double realSeconds() const { return realSeconds_; }      // the same, unscaled
  int frames() const { return frames_; }
  // How long the machine slept right before this frame. No other time here counts that.
  double slept() const { return slept_; }
  void wake(double sleptSeconds) { sleptNow_ = sleptSeconds; }

  double scale() const { return scale_; }
  void setScale(double scale);

  // Frames a second at most; 0 is no limit.
  int cap() const { return cap_; }
  void setCap(int framesPerSecond) { cap_ = framesPerSecond; }
  // Somebody waits for work that goes on from frame to frame: the next one comes almost at once.
  void hurry() { hurried_ = true; }
  double shortestFrame() const;  // seconds

  // A new frame begins this many seconds after the last. Gives the number of fixed steps due.
  int beginFrame(double realSeconds);

 private:
  double frameTime_ = 0, realFrameTime_ = 0, seconds_ = 0, realSeconds_ = 0, scale_ = 1, owed_ = 0,
         slept_ = 0, sleptNow_ = 0;
  int frames_ = 0, cap_ = 30;
  bool hurried_ = false;
};

GameClock& gameClock();

// Happens again and again: due once when that many seconds of the scene have passed, then it counts anew.
// Asked once a frame.
class Every {
 public:
  explicit Every(double seconds) : period_(seconds) {}
  bool due();

 private:
  double period_, waited_ = 0;
};

}  // namespace engine
