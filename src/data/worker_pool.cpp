#include "data/worker_pool.h"

#include "engine/log.h"
#include "engine/main_thread.h"

namespace game {
namespace {

std::shared_ptr<Gear> make(const engine::Receiver& owner, Gear::Work work, Gear::Result dropped) {
  return std::make_shared<Gear>(std::move(work), std::move(dropped), owner.alive());
}

}  // namespace

Gear::Gear(Work work, Result dropped, std::weak_ptr<const int> owner)
    : work_(std::move(work)), dropped_(std::move(dropped)), owner_(std::move(owner)) {}

void Gear::start(const std::shared_ptr<Gear>& self) {
  thread_ = std::thread([self] {
    Result result;
    try {
      result = self->work_();
    } catch (const std::exception& fault) {
      engine::log().error("worker: " + std::string(fault.what()));
    } catch (...) {
      engine::log().error("worker: unknown fault");
    }
    self->work_ = {};  // frees the data of the job on the thread that used it
    engine::onMainThread([self, result = std::move(result)] { self->end(result); });
    self->ended_ = true;
  });
}

void Gear::end(const Result& result) {
  if (result && !owner_.expired()) engine::guarded("the result of a job", result);
  up_ = true;
}

Nucleus::~Nucleus() {
  clearAllWaiting();
  for (auto* gears : {&runningQueue_, &direct_})
    for (auto& gear : *gears) gear->thread_.join();
}

Nucleus::Job Nucleus::addGear(const engine::Receiver& owner, Gear::Work work, Gear::Result dropped) {
  return waitingQueue_.emplace_back(make(owner, std::move(work), std::move(dropped)));
}

Nucleus::Job Nucleus::run(const engine::Receiver& owner, Gear::Work work) {
  auto gear = make(owner, std::move(work), {});
  gear->start(gear);
  return direct_.emplace_back(std::move(gear));
}

void Nucleus::update() {
  for (auto* gears : {&runningQueue_, &direct_})
    std::erase_if(*gears, [](const auto& gear) {
      if (gear->ended_) gear->thread_.join();
      return !gear->thread_.joinable();
    });
  if (waitingQueue_.empty() || runningQueue_.size() >= maxThread) return;
  const auto next = waitingQueue_.front();
  next->start(next);  // throws when the system has no thread left: then the job stays in the queue
  runningQueue_.push_back(next);
  waitingQueue_.erase(waitingQueue_.begin());
}

void Nucleus::clearAllWaiting() {
  for (const auto& gear : std::exchange(waitingQueue_, {})) {
    gear->work_ = {};
    gear->end(gear->dropped_);
  }
}

}  // namespace game
