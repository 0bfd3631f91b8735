#include "net/answers.h"

#include "engine/clock.h"
#include "engine/log.h"

namespace game {

void Answers::update() {
  constexpr double limit = 30;
  if (running_) {
    seconds_ += engine::GameClock::fixedStep;
    const bool givenUp = !token_.expired() && seconds_ >= limit;
    if (givenUp) engine::log().error("nonBlocking 处理 出现执行超时，强行结束 " + current_);
    if (givenUp || token_.expired()) running_ = false;
    return;
  }
  if (waiting_.empty()) return;
  const auto [name, answer] = std::move(waiting_.front());
  waiting_.pop_front();
  const auto handler = handlers_.find(name);
  if (handler == handlers_.end()) {
    engine::log().error("nobody wants the answer " + name);
    return;
  }
  const AnswerToken token = std::make_shared<int>();
  token_ = token;
  current_ = name;
  running_ = true;
  seconds_ = 0;
  engine::guarded(name, [&] { handler->second(answer, token); });
}

}  // namespace game
