#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "data/entries.h"
#include "game/hubs.h"

namespace game {

// A command that costs something.
struct Order {
  std::string_view command;
  BSONObject parameter = {};
  Entries entries = {};                // changes: prices, gains, counters, cooldowns
  std::string_view refusedText = {};   // text key, where the server's reason has no text
  std::function<void()> refused = {};  // called after the refund; lost in a restart
};

// Payments. A module that sells, sends or speeds up something lists the numbers that change. The ledger books
// them, marks them for the server, and refunds them when the server refuses.
//
//   i->ledger->order({.command = "getArenaMatch",
//                     .entries = {{"playerInfo.timeSand.curPoints", -getArenaSearchCost()}},
//                     .refusedText = "ArenaRefused"});
//
// Further effects of a success belong in the handler of the answer, which finds the order in `answered`. An
// order survives a restart of the game: it is saved in the player's tree until its answer was handled, and
// sent again with the same key when its outcome is unknown. So it is paid once, and carried out once.
class Ledger : public GameModule {
 public:
  Ledger();

  bool covers(const Entries& entries) const;  // no balance would fall below 0
  // Pays without a command. False, without any change, when a balance is too small. The server is told with a
  // new key, together with the next heartbeat.
  bool spend(const Entries& entries);
  // Queues a command and books its entries. False, without any change, when a balance is too small or the
  // queue refuses the command.
  bool order(const Order& order);

  // The order whose answer is being handled: "command", "parameter", "entries". It may have been sent before
  // a restart.
  XSONObject answered() const { return answered_; }

  // Books what the player has spent on another device. Balances may fall below 0.
  void take(const BSONObject& reduceData);

  void frame();

 private:
  XSONObject openOrders() const;
  void open(const std::string& key, const Order& order);
  void close(std::string_view key, bool success);
  void giveBack(const Entries& entries, BSONObject answer, const std::string& text);
  void book(const Entries& entries, int64_t times = 1);

  XSONObject answered_;  // no node when the player's tree has no such order
  std::string answeredKey_;
};

}  // namespace game
