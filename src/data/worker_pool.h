#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace game {

// One job on a thread of its own. It works on copies and gives back a function, which the main thread then
// runs with the result; that function may be empty.
class Gear {
 public:
  using Result = std::function<void()>;
  using Work = std::function<Result()>;

  // True once the result has been taken over, or the work has failed or was dropped.
  bool gearUp() const { return up_; }
  bool done() const { return up_; }  // for `co_await finished(gear)`

 private:
  friend class Nucleus;
  Work work_;
  Result dropped_;
  std::thread thread_;
  std::atomic<bool> ended_ = false;  // the thread has nothing left to do
  std::atomic<bool> up_ = false;
};

// The workers: jobs wait in order, one starts at each fixed step, and at most 18 run. Main thread, except
// `addGear`.
class Nucleus {
 public:
  static constexpr int maxThread = 18;
  using Job = std::shared_ptr<const Gear>;

  Nucleus();
  ~Nucleus();  // drops what waits and lets the running jobs end; their results are no longer taken over

  // `dropped` is called when the job is thrown away before it began.
  Job addGear(Gear::Work work, Gear::Result dropped = {});
  Job run(Gear::Work work);  // starts at once and does not count

  void update();  // every fixed step
  bool isRunningQueueEmpty() const { return runningQueue_.empty(); }
  void clearAllWaiting();

 private:
  using Gears = std::vector<std::shared_ptr<Gear>>;
  void start(const std::shared_ptr<Gear>& gear);

  std::shared_ptr<const int> alive_;  // results look at it before they touch anything
  std::mutex lock_;                   // of the waiting queue
  Gears waitingQueue_, runningQueue_, direct_;
};

}  // namespace game
