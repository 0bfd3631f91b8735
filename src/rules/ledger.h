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
  Entries entries = {};                // prices, gains, counters, a cooldown as its difference
  std::string_view refusedText = {};   // where the server's reason has no words of its own
  std::function<void()> refused = {};  // in this run, when all is given back
};

// What things cost. Whoever sells, sends or hurries something names the numbers that change, and the ledger
// books them, marks them for the server, and gives them back when the server refuses.
//
//   i->ledger->order({.command = "getArenaMatch",
//                     .entries = {{"playerInfo.timeSand.curPoints", -getArenaSearchCost()}},
//                     .refusedText = "ArenaRefused"});
//
// What a success brings besides is given when it has come: by the answer, and by what was `answered`. An
// order outlives the game: it stands in the player's tree until its answer is dealt with, and leaves again
// under its own key when nobody has heard what became of it. So it is paid once, and carried out once.
class Ledger : public GameModule {
 public:
  Ledger();

  bool covers(const Entries& entries) const;  // nothing would fall below 0
  // False, and nothing changes, with too little. The server hears of it under a new key, with the next
  // heartbeat.
  bool spend(const Entries& entries);
  // Booked when the queue takes the command. False, and nothing is booked: too little, or it did not.
  bool order(const Order& order);

  // The order whose answer is being dealt with, perhaps of an earlier run: "command", "parameter", "entries".
  XSONObject answered() const { return answered_; }

  // What another device has spent. Balances may fall below 0: spent is spent.
  void take(const BSONObject& reduceData);

  void frame();

 private:
  XSONObject openOrders() const;
  void open(const std::string& key, const Order& order);
  void close(std::string_view key, bool success);
  void giveBack(const Entries& entries, BSONObject answer, const std::string& text);
  void book(const Entries& entries, int64_t times = 1);

  XSONObject answered_;  // no node when the tree from which it was paid is gone, too
  std::string answeredKey_;
};

}  // namespace game
