#include "engine/main_thread.h"

#include <mutex>
#include <thread>
#include <vector>

#include "engine/log.h"

namespace engine {
namespace {

struct Queue {
  std::mutex lock;
  std::vector<std::function<void()>> waiting;
};

Queue& queue() {
  static Queue queue;
  return queue;
}

std::atomic<std::thread::id>& mainThread() {
  static std::atomic<std::thread::id> id{std::this_thread::get_id()};
  return id;
}

std::vector<std::function<void()>> takeWaiting() {
  std::lock_guard hold(queue().lock);
  return std::exchange(queue().waiting, {});
}

}  // namespace

void onMainThread(std::function<void()> function) {
  std::lock_guard hold(queue().lock);
  queue().waiting.push_back(std::move(function));
}

void runMainThreadQueue() {
  for (auto& function : takeWaiting()) guarded("handed over", function);
}

void dropMainThreadQueue() { takeWaiting(); }

bool isMainThread() { return mainThread() == std::this_thread::get_id(); }

void becomeMainThread() { mainThread() = std::this_thread::get_id(); }

}  // namespace engine
