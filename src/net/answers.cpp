#include "net/answers.h"

#include "data/debug_log.h"
#include "engine/clock.h"
#include "engine/log.h"

namespace game {

void Answers::update() {
  constexpr int limit = int(30 / engine::GameClock::fixedStep);
  if (running_) {
    ++steps_;
    const bool givenUp = !token_.expired() && steps_ >= limit;
    if (givenUp) xDebug::logError("nonBlocking 处理 出现执行超时，强行结束 ", current_);
    if (givenUp || token_.expired()) running_ = false;
    return;
  }
  if (waiting_.empty()) return;
  const auto [name, answer] = std::move(waiting_.front());
  waiting_.pop_front();
  const auto handler = handlers_.find(name);
  if (handler == handlers_.end()) {
    xDebug::logError("nobody wants the answer ", name);
    return;
  }
  const AnswerToken token = std::make_shared<int>();
  token_ = token;
  current_ = name;
  running_ = true;
  steps_ = 0;
  engine::guarded(name, [&] { handler->second(answer, token); });
}

}  // namespace game
