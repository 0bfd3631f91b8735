#include "net/answers.h"

#include <algorithm>

#include "data/debug_log.h"
#include "engine/clock.h"
#include "engine/log.h"

namespace game {

void Answers::add(std::string name, BSONObject answer, std::string_view command, Refused refused,
                  std::string syncKey) {
  waiting_.push_back(
      {std::move(name), std::move(answer), std::string(command), std::move(refused), std::move(syncKey)});
}

bool Answers::has(std::string_view command) const {
  return (running_ && current_.command == command) || waits(command);
}

bool Answers::waits(std::string_view command) const {
  return std::ranges::any_of(waiting_, [&](const Waiting& waiting) { return waiting.command == command; });
}

Refused Answers::tellWhy(std::string_view otherwise) const {
  return [this, otherwise = std::string(otherwise)](const BSONObject& answer) {
    auto told = answer.clone();
    told.SetField("refusedText", otherwise);
    refusal(told);
  };
}

void Answers::update() {
  constexpr int limit = int(30 / engine::GameClock::fixedStep);
  if (running_) {
    ++steps_;
    const bool givenUp = !token_.expired() && steps_ >= limit;
    if (givenUp) xDebug::logRemoteError("answers: ", current_.name, " takes too long and is given up");
    if (givenUp || token_.expired()) running_ = false;
    return;
  }
  if (waiting_.empty()) return;
  current_ = std::move(waiting_.front());
  waiting_.pop_front();
  running_ = true;
  token_.reset();
  steps_ = 0;
  engine::guarded(current_.name, [&] { handle(current_); });
  running_ = !token_.expired();
}

void Answers::handle(const Waiting& waiting) {
  const auto& [name, answer, command, refused, syncKey] = waiting;
  if (opening) opening(syncKey, isSuccess(answer));
  if (refused && !isSuccess(answer)) return refused(answer);
  if (name.empty()) return;
  const auto handler = handlers_.find(name);
  if (handler == handlers_.end()) {
    if (unwanted_ == Unwanted::logged) return xDebug::logRemoteError("answers: nobody wants ", name);
    return engine::reportFault("answers", "nobody wants " + name);
  }
  const AnswerToken token = std::make_shared<int>();
  token_ = token;
  handler->second(answer, token);
}

}  // namespace game
