#include "engine/routine.h"

#include "engine/clock.h"
#include "engine/component.h"
#include "engine/log.h"

namespace engine {

struct RunningState {
  const Component* owner;
  std::string place;  // for reports
  Routine routine;
  Routine::Handle innermost;
  Wait wait;
  int steppedAt = 0;  // frame of the last step
  bool ended = false, stepping = false;

  RunningState(const Component* owner, std::string place, Routine given)
      : owner(owner), place(std::move(place)), routine(std::move(given)), innermost(routine.handle_) {
    innermost.promise().running = this;
  }

  void step() {
    steppedAt = gameClock().frames();
    stepping = true;
    guarded(place,
            [&] {
              if (wait.over && !wait.over(wait.self)) return;
              wait = {};
              innermost.resume();
              if (!routine.handle_.done()) return;
              ended = true;
              if (auto& fault = routine.handle_.promise().fault)
                std::rethrow_exception(std::exchange(fault, nullptr));
            }) ||
        (ended = true);
    stepping = false;
  }
};

namespace {

std::vector<std::shared_ptr<RunningState>>& all() {
  static std::vector<std::shared_ptr<RunningState>> all;
  return all;
}

}  // namespace

std::coroutine_handle<> Routine::promise_type::ResumeOuter::await_suspend(Handle finished) noexcept {
  auto& promise = finished.promise();
  if (!promise.outer) return std::noop_coroutine();
  promise.running->innermost = promise.outer->handle();
  return promise.running->innermost;
}

Routine::Handle RoutineWait::await_suspend(Routine::Handle outer) {
  auto& promise = inner.handle_.promise();
  promise.outer = &outer.promise();
  promise.running = outer.promise().running;
  promise.running->innermost = inner.handle_;
  return inner.handle_;
}

void suspendUntil(Routine::promise_type& routine, Wait wait) { routine.running->wait = wait; }

double sceneSeconds() { return gameClock().seconds(); }

bool Running::done() const { return !state_ || state_->ended; }
void Running::stop() {
  if (state_) state_->ended = true;
}

Running Component::start(Routine routine) {
  const std::string place = "routine of " + std::string(class_ ? class_->name : "a component");
  auto state = std::make_shared<RunningState>(this, place, std::move(routine));
  if (ended_) {
    state->ended = true;
    return Running(state);
  }
  all().push_back(state);
  state->step();
  return Running(state);
}

void stepRoutines() {
  const int frame = gameClock().frames();
  const auto now = all();
  for (const auto& state : now)
    if (!state->ended && state->steppedAt != frame) state->step();
  dropEndedRoutines();
}

void endRoutines(const Component* owner) {
  for (const auto& state : all())
    if (state->owner == owner) state->ended = true;
}

void dropEndedRoutines() {
  // Destroying a routine's variables may end other routines. So all ended ones are taken off the list first.
  std::vector<std::shared_ptr<RunningState>> ended;
  std::erase_if(all(), [&](auto& state) {
    if (!state->ended || state->stepping) return false;
    ended.push_back(state);
    return true;
  });
  for (const auto& state : ended) Routine(std::move(state->routine));
}

}  // namespace engine
