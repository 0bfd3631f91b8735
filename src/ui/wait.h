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
  // Covers the screen for a command that somebody else queues, as the ledger does.
  void until(std::string_view command) { commands_.emplace_back(command); }
  // As `i->r->queue`.
  bool send(std::string_view name, const BSONObject& parameter = {}, Refused refused = {});

  // After `longest` seconds the command that is out counts as failed.
  void begin(double longest = maxWaitTime) {
    begun_ = true;
    longest_ = longest;
  }
  void stop();  // whatever was waited for
  bool isWaiting() const;

  void frame();

  std::string getQuote() const;  // a saying to pass the time

 private:
  static constexpr double maxWaitTime = 5;
  bool begun_ = false, hasWaited_ = false;
  double longest_ = maxWaitTime;
  std::vector<std::string> commands_;
};

}  // namespace game
