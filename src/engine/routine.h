#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <type_traits>
#include <utility>

namespace engine {

class Component;

// A coroutine whose work is spread over frames. Write one as a member or free function with parameters by
// value, never as a lambda with captures: the captures are destroyed before the routine ends.
//
//   Routine CtlRankUI::fillRows(int count) { ... co_await nextFrame(); ... }
//   start(fillRows(200));
class Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  explicit Routine(Handle handle) : handle_(handle) {}
  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Routine() {
    if (handle_) handle_.destroy();
  }

 private:
  friend struct RoutineWait;
  friend struct RunningState;
  Handle handle_;
};

// The condition that a suspended routine waits for. `self` points into the routine's own coroutine frame.
struct Wait {
  bool (*over)(void* self) = nullptr;
  void* self = nullptr;
};

struct RunningState;

// A handle to a routine that was started.
class Running {
 public:
  Running() = default;
  explicit Running(std::shared_ptr<RunningState> state) : state_(std::move(state)) {}
  bool done() const;  // also true when its component is gone
  void stop();

 private:
  std::shared_ptr<RunningState> state_;
};

struct Routine::promise_type {
  RunningState* running = nullptr;
  promise_type* outer = nullptr;  // the routine that waits for this one
  std::exception_ptr fault;

  Handle handle() { return Handle::from_promise(*this); }
  Routine get_return_object() { return Routine(handle()); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { fault = std::current_exception(); }

  struct ResumeOuter {
    bool await_ready() noexcept { return false; }
    std::coroutine_handle<> await_suspend(Handle finished) noexcept;
    void await_resume() noexcept {}
  };
  ResumeOuter final_suspend() noexcept { return {}; }
};

void suspendUntil(Routine::promise_type& routine, Wait wait);

// Waits until `over` returns true. It is called once a frame, from the next frame on; what it throws is
// thrown again in the routine.
template <class Over>
struct Until {
  Over over;
  std::exception_ptr fault{};
  bool await_ready() { return false; }
  void await_suspend(Routine::Handle handle) {
    suspendUntil(handle.promise(), {[](void* self) { return static_cast<Until*>(self)->isOver(); }, this});
  }
  bool isOver() {
    try {
      return bool(over());
    } catch (...) {
      fault = std::current_exception();
      return true;
    }
  }
  void await_resume() {
    if (fault) std::rethrow_exception(fault);
  }
};

template <class Over>
Until<Over> until(Over over) {
  static_assert(std::is_trivially_copyable_v<Over>,
                "the condition may capture by reference, or plain numbers by value");
  return {over};
}

auto inline nextFrame() {
  return until([] { return true; });
}

double sceneSeconds();
// Waits for that many seconds of scaled time.
inline auto seconds(double time) {
  return until([end = sceneSeconds() + time] { return sceneSeconds() >= end; });
}

// Waits for anything with `done()`, or a pointer to it. The routine must keep `job` alive.
template <class Job>
auto finished(const Job& job) {
  return until([&job] {
    if constexpr (requires { job.done(); })
      return job.done();
    else
      return job->done();
  });
}
template <class Job>
auto finished(const Job&& job) = delete;

// Waits for another routine; what that one throws is thrown again in the routine that waits.
struct RoutineWait {
  Routine& inner;
  bool await_ready() { return false; }
  Routine::Handle await_suspend(Routine::Handle outer);
  void await_resume() {
    if (auto& fault = inner.handle_.promise().fault) std::rethrow_exception(std::exchange(fault, nullptr));
  }
};
inline RoutineWait operator co_await(Routine&& inner) { return {inner}; }
inline RoutineWait operator co_await(Routine& inner) { return {inner}; }

// Called once a frame: continues every routine whose wait is over.
void stepRoutines();
void endRoutines(const Component* owner);
void dropEndedRoutines();

}  // namespace engine
