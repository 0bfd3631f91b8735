#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <thread>
#include <vector>

#include "engine/signal.h"

namespace game {

// One job on a thread of its own. `Work` uses copies of its data and returns a function, which the main
// thread then runs; that function may be empty.
class Gear {
 public:
  using Result = std::function<void()>;
  using Work = std::function<Result()>;

  Gear(Work work, Result dropped, std::weak_ptr<const int> owner);

  // True once the result has been taken over, or the work has failed or was dropped.
  bool gearUp() const { return up_; }
  bool done() const { return up_; }  // for `co_await finished(gear)`

 private:
  friend class Nucleus;
  void start(const std::shared_ptr<Gear>& self);
  void end(const Result& result);

  Work work_;
  Result dropped_;
  std::weak_ptr<const int> owner_;
  std::thread thread_;
  std::atomic<bool> ended_ = false;  // the thread has nothing left to do
  bool up_ = false;
};

// The worker pool: jobs wait in a queue, one starts at each fixed step, and at most 18 run. Neither a job's
// result nor `dropped` is called once its owner is destroyed. Main thread only.
class Nucleus {
 public:
  static constexpr size_t maxThread = 18;
  using Job = std::shared_ptr<const Gear>;

  Nucleus() = default;
  ~Nucleus();  // drops waiting jobs, and waits for running ones

  // `dropped` is called when the job is removed from the queue before it has begun.
  Job addGear(const engine::Receiver& owner, Gear::Work work, Gear::Result dropped = {});
  Job run(const engine::Receiver& owner, Gear::Work work);  // starts at once, besides the 18

  void update();  // every fixed step
  bool isRunningQueueEmpty() const { return runningQueue_.empty(); }
  void clearAllWaiting();

 private:
  using Gears = std::vector<std::shared_ptr<Gear>>;

  Gears waitingQueue_, runningQueue_, direct_;
};

}  // namespace game
