#include "engine/clock.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <utility>

namespace engine {
namespace {

constexpr int mostStepsInFrame = 25;

// The system clock is read only once, as it may be changed while the program runs.
int64_t trueTime() {
  using namespace std::chrono;
  const auto passed = [] { return int64_t(secondsSinceBoot() * 1000); };
  static const int64_t start =
      duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() - passed();
  return start + passed();
}

}  // namespace

double secondsSinceBoot() {
#ifdef CLOCK_BOOTTIME
  timespec now{};
  if (clock_gettime(CLOCK_BOOTTIME, &now) == 0) return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
#endif
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

Clock::Clock() : offset_(trueTime()), since_(offset_.load()) {}

int64_t Clock::now() const { return offset_ + int64_t(double(trueTime() - since_) * rate_); }

void Clock::setRate(double timesAsFast) {
  offset_ = now();
  since_ = trueTime();
  rate_ = timesAsFast;
}

void GameClock::setScale(double scale) { scale_ = std::max(0.0, scale); }

double GameClock::shortestFrame() const {
  constexpr double hurried = 0.005;  // seconds; leaves some time for the server's answer to arrive
  const double usual = cap_ > 0 ? 1.0 / cap_ : 0;
  return hurried_ ? std::min(hurried, usual) : usual;
}

int GameClock::beginFrame(double realSeconds) {
  hurried_ = false;
  slept_ = std::exchange(sleptNow_, 0);
  realFrameTime_ = realSeconds;
  frameTime_ = realSeconds * scale_;
  seconds_ += frameTime_;
  realSeconds_ += realFrameTime_;
  ++frames_;
  owed_ += frameTime_;
  int due = int(owed_ / fixedStep + 1e-9);
  owed_ = std::max(0.0, owed_ - due * fixedStep);
  return std::min(due, mostStepsInFrame);
}

GameClock& gameClock() {
  static GameClock clock;
  return clock;
}

bool Every::due() {
  if (waited_ >= period_) {
    waited_ = 0;
    return true;
  }
  waited_ += gameClock().frameTime();
  return false;
}

}  // namespace engine
