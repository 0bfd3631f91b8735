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

// A handler keeps a copy of the token as long as it works on an answer. The work has ended when the last copy
// is destroyed.
using AnswerToken = std::shared_ptr<const void>;

// Called when the server refuses a command, or when the command is never sent.
using Refused = std::function<void(const BSONObject& answer)>;
// For commands that the player did not ask for: a refusal is ignored, as the game asks again later.
inline void quietly(const BSONObject&) {}

// Passes the server's answers to the rules, one after the other in the order of their arrival. Handlers are
// registered under the names that the command catalogue gives.
//
// Most handlers get successful answers only. A refusal goes to the `Refused` that was queued with the
// command, or without one to `refusal`, which tells the player; never to both:
//
//   answers.onSuccess("protectStartCallback", this, &Shields::protectStartCallback);
//
// A handler registered with `on` gets refusals, too, unless the command was queued with a `Refused`:
//
//   answers.on("loginSucceeded", this, &Accounts::enteredCallback);
//
// A handler whose work goes on after the call takes a token: the next answer waits until it is destroyed.
//
//   answers.on("heartbeatCallback", [this](BSONObject answer, AnswerToken token) {
//     start(apply(answer, token));
//   });
//
// An operation is not called any more once its owner is destroyed.
class Answers {
 public:
  using Handler = std::function<void(BSONObject answer, AnswerToken token)>;

  // An answer without a handler is a fault of the program, unless the server sends messages unasked.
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

  // Called right before each answer is handled. `syncKey` is the key of a command that costs something, else
  // empty.
  std::function<void(std::string_view syncKey, bool success)> opening;

  // Tells the player why the server refused a command, when that has no `Refused` of its own.
  Refused refusal;
  // Returns a `Refused` that does the same, with the text key `otherwise` for reasons that have no text.
  Refused tellWhy(std::string_view otherwise) const;

  static bool isSuccess(const BSONObject& answer) { return answer["request"].str("") == "success"; }

  // `command` is the answered command. With an empty `name`, only a refusal is handled.
  void add(std::string name, BSONObject answer, std::string_view command = {}, Refused refused = {},
           std::string syncKey = {});
  bool empty() const { return waiting_.empty() && !running_; }
  bool has(std::string_view command) const;    // an answer to it waits or is being handled
  bool waits(std::string_view command) const;  // an answer to it waits

  // One fixed step. When a handler has not finished after 30 seconds, the next answer is handled.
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
