#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/hubs.h"
#include "net/answers.h"

namespace game {

// Covers all screens while the player has to wait for the server.
//
//   u->wait->send("getMissionRanks");
//
// queues a command and covers the screen until its answer has been handled. If the command fails, it is sent
// again meanwhile. Start-up, leaving and payments by wallet wait for more than a command: they call `begin`
// and `stop`.
class Wait : public GameModule {
 public:
  // Covers the screen until this command is done; for commands that other code queues, such as the ledger.
  void until(std::string_view command) { commands_.emplace_back(command); }
  // Queues a command like `i->r->queue`, and covers the screen until it is done.
  bool send(std::string_view name, const BSONObject& parameter = {}, Refused refused = {});

  // Covers the screen until `stop`. A command in flight for longer than `longest` seconds counts as failed.
  void begin(double longest = maxWaitTime) {
    begun_ = true;
    longest_ = longest;
  }
  void stop();  // uncovers the screen, also if commands are still awaited
  bool isWaiting() const;
  bool isFor(std::string_view command) const;  // whether the player waits for this command, not just for any

  void frame();

  std::string getQuote() const;  // a saying to pass the time

 private:
  static constexpr double maxWaitTime = 5;
  bool begun_ = false, hasWaited_ = false;
  double longest_ = maxWaitTime;
  std::vector<std::string> commands_;
};

}  // namespace game
