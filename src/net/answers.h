#pragma once

#include <concepts>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "data/xson_object.h"
#include "engine/log.h"
#include "engine/signal.h"

namespace game {

// Keeps one answer in work. The work is over when the last copy is gone, whichever way that came about.
using AnswerToken = std::shared_ptr<const void>;

// What is done when the server refuses a command, or the command never leaves.
using Refused = std::function<void(const BSONObject& answer)>;
// For what the player did not ask for: the next time will do.
inline void quietly(const BSONObject&) {}

// Hands answers of the server to the rules: by the name of the operation that wants them, one after the
// other, in the order in which they came.
//
//   answers.onSuccess("protectStartCallback", this, &Shields::protectStartCallback);
//
// is the usual form: the operation hears only of what the server agreed to. A refusal goes to what was given
// along with the command, or without that to `refusal`, which tells the player; never to both.
//
//   answers.on("loginSucceeded", this, &Accounts::enteredCallback);
//   answers.on("heartbeatCallback", [this](BSONObject answer, AnswerToken token) {
//     start(apply(answer, token));
//   });
//
// get refusals, too, unless the command brought its own way to deal with them. The last form is for work that
// goes on after the call: the next answer waits until its token is gone. An owner that is gone gets nothing.
class Answers {
 public:
  using Handler = std::function<void(BSONObject answer, AnswerToken token)>;

  // An answer that no rule wants is a mistake of ours, unless the server speaks unasked.
  enum class Unwanted : uint8_t { fault, logged };
  explicit Answers(Unwanted unwanted = Unwanted::fault) : unwanted_(unwanted) {}

  void on(std::string name, Handler handler) { handlers_[std::move(name)] = std::move(handler); }
  void on(std::string name, std::invocable<BSONObject> auto handler) {
    on(std::move(name), Handler([handler = std::move(handler)](BSONObject answer, AnswerToken) mutable {
         handler(std::move(answer));
       }));
  }
  template <class Owner, class Base, class Answer>
  void on(std::string name, Owner* owner, void (Base::*operation)(Answer)) {
    on(std::move(name), [owner, operation, alive = owner->alive()](BSONObject answer) {
      if (!alive.expired()) (owner->*operation)(std::move(answer));
    });
  }
  // `operation` takes the answer or nothing.
  template <class Owner, class Base, class... Answer>
  void onSuccess(std::string name, Owner* owner, void (Base::*operation)(Answer...)) {
    on(std::move(name), [this, owner, operation, alive = owner->alive()](BSONObject answer) {
      if (!isSuccess(answer)) return refuse(refusal, answer);
      if (alive.expired()) return;
      const bool usable = engine::guarded("answer", [&] {
        if constexpr (sizeof...(Answer) == 0)
          (owner->*operation)();
        else
          (owner->*operation)(answer);
      });
      if (!usable) refuse(refusal, BSONObject::obj({{"request", "failed"}}));
    });
  }

  // Hears of each answer right before it is dealt with: the key of a command that costs something, else
  // none.
  std::function<void(std::string_view syncKey, bool success)> opening;

  // Tells the player why the server refused, where nobody else does.
  Refused refusal;
  // The same for a command that has words of its own, should the reason have none.
  Refused tellWhy(std::string_view otherwise) const;

  static bool isSuccess(const BSONObject& answer) { return answer["request"].str("") == "success"; }

  // `command` is the one that is answered; without a name its answer is wanted only when it is a refusal.
  void add(std::string name, BSONObject answer, std::string_view command = {}, Refused refused = {},
           std::string syncKey = {});
  bool empty() const { return waiting_.empty() && !running_; }
  bool has(std::string_view command) const;    // an answer to it waits or is being dealt with
  bool waits(std::string_view command) const;  // only the former

  // One fixed step. A handler that is not done after 30 seconds is given up.
  void update();

 private:
  struct Waiting {
    std::string name;
    BSONObject answer;
    std::string command;
    Refused refused;
    std::string syncKey;
  };
  static void refuse(const Refused& refused, const BSONObject& answer) {
    if (refused) refused(answer);
  }
  void handle(const Waiting& waiting);

  const Unwanted unwanted_;
  std::map<std::string, Handler, std::less<>> handlers_;
  std::deque<Waiting> waiting_;
  bool running_ = false;
  Waiting current_;
  std::weak_ptr<const void> token_;
  int steps_ = 0;
};

}  // namespace game
