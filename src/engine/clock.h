#pragma once

#include <atomic>
#include <cstdint>

namespace engine {

// Seconds since the machine was started, including those in which it slept. Changes of the system clock do
// not affect them.
double secondsSinceBoot();

// A clock in milliseconds since 1970. It runs at true speed, faster, or stands still until `advance`. Any
// thread may read it.
class Clock {
 public:
  Clock();

  int64_t now() const;

  void setRate(double timesAsFast);
  void stop() { setRate(0); }
  void advance(int64_t milliseconds) { offset_ += milliseconds; }

 private:
  std::atomic<int64_t> offset_;  // what `now` was when the rate was set
  std::atomic<int64_t> since_;   // true time when the rate was set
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
  // Seconds that the machine slept right before this frame; no other time here includes them.
  double slept() const { return slept_; }
  void noteSleep(double sleptSeconds) { sleptNow_ = sleptSeconds; }

  double scale() const { return scale_; }
  void setScale(double scale);

  // Frames a second at most; 0 is no limit.
  int cap() const { return cap_; }
  void setCap(int framesPerSecond) { cap_ = framesPerSecond; }
  // Call this in each frame while waiting for work that spreads over frames: the next one comes soon.
  void hurry() { hurried_ = true; }
  double shortestFrame() const;  // seconds

  // Begins a frame, that many seconds after the last one. Returns the number of fixed steps due.
  int beginFrame(double realSeconds);

 private:
  double frameTime_ = 0, realFrameTime_ = 0, seconds_ = 0, realSeconds_ = 0, scale_ = 1, owed_ = 0,
         slept_ = 0, sleptNow_ = 0;
  int frames_ = 0, cap_ = 30;
  bool hurried_ = false;
};

GameClock& gameClock();

// A repeating timer in scaled time. Call `due()` once a frame: it returns true when the period is over, and
// the next one begins.
class Every {
 public:
  explicit Every(double seconds) : period_(seconds) {}
  bool due();

 private:
  double period_, waited_ = 0;
};

}  // namespace engine
