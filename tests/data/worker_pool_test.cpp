#include "data/worker_pool.h"

#include <gtest/gtest.h>

#include "tests/data/machine.h"

using namespace game;

namespace {

struct Owner : engine::Receiver {};

}  // namespace

TEST(Workers, StartOneAStepInOrderAndNeverMoreThanEighteen) {
  Nucleus workers;
  const Owner owner;
  std::atomic<int> begun = 0;
  std::atomic<bool> mayEnd = false;
  std::vector<int> order(20, -1);
  for (int k = 0; k < 20; ++k)
    workers.addGear(owner, [&, k]() -> Gear::Result {
      order[size_t(k)] = begun++;
      while (!mayEnd) std::this_thread::yield();
      return {};
    });
  for (int step = 1; step <= 25; ++step) {
    workers.update();
    const int running = std::min(step, 18);
    while (begun < running) std::this_thread::yield();
    ASSERT_EQ(begun, running);
  }
  for (int k = 0; k < 18; ++k) EXPECT_EQ(order[size_t(k)], k);
  mayEnd = true;
  EXPECT_TRUE(stepUntil(workers, [&] { return begun == 20 && workers.isRunningQueueEmpty(); }));
}

TEST(Workers, HandTheirResultToTheMainThread) {
  Nucleus workers;
  const Owner owner;
  std::thread::id worked, taken;
  const auto job = workers.run(owner, [&]() -> Gear::Result {
    worked = std::this_thread::get_id();
    return [&] { taken = std::this_thread::get_id(); };
  });
  const auto failing = workers.run(owner, []() -> Gear::Result { throw std::runtime_error("no luck"); });
  EXPECT_FALSE(job->gearUp());
  EXPECT_TRUE(stepUntil(workers, [&] { return job->gearUp() && failing->gearUp(); }));
  EXPECT_EQ(taken, std::this_thread::get_id());
  EXPECT_NE(worked, taken);
}

TEST(Workers, ReportJobsThatAreDropped) {
  Nucleus workers;
  const Owner owner;
  int dropped = 0, ran = 0;
  const auto work = [&]() -> Gear::Result { return [&] { ++ran; }; };
  const auto first = workers.addGear(owner, work, [&] { ++dropped; });
  workers.update();
  const auto second = workers.addGear(owner, work, [&] { ++dropped; });
  workers.clearAllWaiting();
  EXPECT_TRUE(second->gearUp());
  EXPECT_TRUE(stepUntil(workers, [&] { return first->gearUp() && workers.isRunningQueueEmpty(); }));
  EXPECT_EQ(dropped, 1);
  EXPECT_EQ(ran, 1);
}

TEST(Workers, FinishRunningJobsButDropResultsWithoutAnOwner) {
  std::atomic<int> worked = 0;
  int taken = 0;
  {
    Nucleus workers;
    auto owner = std::make_unique<Owner>();
    for (int k = 0; k < 5; ++k)
      workers.run(*owner, [&]() -> Gear::Result {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        ++worked;
        return [&] { ++taken; };
      });
    owner.reset();
  }
  EXPECT_EQ(worked, 5);
  engine::runMainThreadQueue();
  EXPECT_EQ(taken, 0);
}
