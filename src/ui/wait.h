#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/hubs.h"
#include "net/answers.h"

namespace game {

// The player waits for the server, and a screen that covers all others says so.
//
//   u->wait->send("getMissionRanks");
//
// queues a command and covers the screen until its answer has been dealt with, whichever way that ended;
// nobody lowers it by hand. Only the start and the way out wait for more than a command: they `begin` and
// `stop`.
class Wait : public GameModule {
 public:
  // As `i->r->queue`.
  bool send(std::string_view name, const BSONObject& parameter = {}, Refused refused = {});

  void begin() { begun_ = true; }
  void stop();  // whatever was waited for
  bool isWaiting() const;

  double maxWaitTime = 5;  // seconds; after that the command that is out counts as failed

  void frame();

  std::string getQuote() const;  // a saying to pass the time

 private:
  bool begun_ = false;
  std::vector<std::string> commands_;
};

}  // namespace game
