#pragma once

#include <concepts>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "data/xson_object.h"

namespace game {

// Keeps one answer in work. The work is over when the last copy is gone, whichever way that came about.
using AnswerToken = std::shared_ptr<const void>;

// Hands answers of the server to the rules: by the name of the operation that wants them, one after the
// other, in the order in which they came.
//
//   answers.on("protectStartCallback", this, &Shields::protectStartCallback);
//   answers.on("heartbeatCallback", [this](BSONObject answer, AnswerToken token) { start(apply(answer,
//   token)); });
//
// The second form is for work that goes on after the call: the next answer waits until its token is gone.
class Answers {
 public:
  using Handler = std::function<void(BSONObject answer, AnswerToken token)>;

  void on(std::string name, Handler handler) { handlers_[std::move(name)] = std::move(handler); }
  void on(std::string name, std::invocable<BSONObject> auto handler) {
    on(std::move(name), Handler([handler = std::move(handler)](BSONObject answer, AnswerToken) mutable {
         handler(std::move(answer));
       }));
  }
  template <class Module, class Owner, class Answer>
  void on(std::string name, Module* module, void (Owner::*operation)(Answer)) {
    on(std::move(name), [module, operation](BSONObject answer) { (module->*operation)(std::move(answer)); });
  }

  void add(std::string name, BSONObject answer) { waiting_.push_back({std::move(name), std::move(answer)}); }
  bool empty() const { return waiting_.empty() && !running_; }

  // One fixed step. A handler that is not done after 30 seconds is given up.
  void update();

 private:
  struct Waiting {
    std::string name;
    BSONObject answer;
  };
  std::map<std::string, Handler, std::less<>> handlers_;
  std::deque<Waiting> waiting_;
  bool running_ = false;
  std::string current_;
  std::weak_ptr<const void> token_;
  int steps_ = 0;
};

}  // namespace game
