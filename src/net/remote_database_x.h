#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/signal.h"
#include "net/answers.h"
#include "net/catalogue.h"
#include "net/session.h"

namespace game {

class Connection;
class Database;
class IoThread;
struct Delivery;

// The client's commands to the server: they wait in a queue and are sent one after the other, each on a
// connection of its own. The catalogue tells what a command sends besides its parameter, and which handler
// gets its answer.
//
//   r->answers.onSuccess("protectStartCallback", this, &Shields::protectStartCallback);
//   r->queue("protectStart", BSONObject::obj({{"addHours", 8}}));
//
// Commands that cost something go through the ledger in rules/. It pays when the command is queued, and
// refunds when the server refuses it or when it is never sent.
//
// A heartbeat is a command like the others. Its payload is given as a function, which is called when the
// heartbeat is sent for the first time, so that it has the newest state; a retry sends the same payload:
//
//   r->answers.on("heartbeatCallback", [this](BSONObject answer, AnswerToken token) { ... });
//   r->heartbeatOver = [this] { allowHeartbeat = true; };
//   if (r->queue("heartbeat", [this] { return takeChanges(); })) allowHeartbeat = false;
//
// Main thread only.
class RemoteDatabaseX : public Session, public engine::Receiver {
 public:
  RemoteDatabaseX(Database& d, LinkSettings settings);
  ~RemoteDatabaseX();

  // Opens a session: queues the commands that every run begins with.
  void init();

  // Queues a command with a copy of its parameter; false when `Repeat` forbids it. `refused` is called once,
  // in place of the answer's handler, when the server refuses the command or when it is never sent. A command
  // that costs something gets a new `syncKey`, unless the caller gives one.
  bool queue(std::string_view name, const BSONObject& parameter = {}, Refused refused = {},
             std::string syncKey = {});
  bool queue(std::string_view name, std::function<BSONObject()> parameter);
  bool isQueued(std::string_view name) const;   // waiting or in flight
  bool isAwaited(std::string_view name) const;  // the same, or its answer is not handled yet
  bool isPaying() const;                        // a paid command is awaited, or a price is being sent
  // Whether a command that changes the brotherhood or the council is queued, or its answer waits: then the
  // local copy is newer than the server's. An answer that is being handled does not count.
  bool hasSharedChanges() const;

  bool trainUnits(const BSONObject& units) { return queue("trainUnits", units); }
  bool uploadSyncData(std::string_view syncKey, const BSONObject& reduceData) {
    return queue("uploadSyncData",
                 BSONObject::obj({{"syncKey", syncKey}, {"reduceData", reduceData.clone()}}));
  }

  Answers answers;

  // Returns members for the body of the order with this key: its price and the whole order. They are sent
  // with the command, so that the server carries it out and books its price in one step, whatever fails
  // afterwards.
  std::function<BSONObject(std::string_view syncKey)> termsOf = [](auto) { return BSONObject::obj(); };

  // Gets a file that was requested with "getFile"; no bytes when the server lacks it.
  std::function<void(const std::string& fileName, const std::string& bytes)> getFileCallback;

  // Called when a heartbeat ends without an answer: it failed, was interrupted, or was taken from the queue.
  std::function<void()> heartbeatOver;

  void update();  // one fixed step

  // For the wait screen.
  bool isBusy = false;         // a command is in flight
  double busySeconds() const;  // how long it has been in flight
  std::string currentCommand;  // the one in flight, or the last one
  int failedTimes = 0;         // since `init`
  void commandFailed();        // gives up waiting for the answer and tries again soon

  // Prepares the end of the game: commands that were never sent are refunded, and from now on only heartbeats
  // are sent. With `inHaste`, a failed heartbeat is sent again without a pause.
  void leave(bool inHaste);
  void clearCommands();  // all but heartbeats; the one in flight is interrupted

 private:
  struct Queued {
    const Command* command = nullptr;
    BSONObject parameter = {};
    std::function<BSONObject()> make = {};  // gives the parameter when the command is first sent
    Refused refused = {};
    std::string syncKey = {};  // by which the server recognizes a repeat
    bool out = false;          // it may have reached the server
    int save = 0;              // number of the save that contains its price
  };

  bool enqueue(std::string_view name, Queued queued);
  Queued takeFirst();
  void start();
  std::string bodyOf(Queued& queued);
  void delivered(Delivery& answer);
  void accept(const Delivery& answer);
  void reopenSession();
  void passAnswerOn(Delivery& answer);
  void takeKeys(const Queued& queued, const BSONObject& body);
  void commandInterrupted();
  void timedOut();
  void hangUp();
  void refuse();  // called when the command cannot be sent at all
  static void giveBack(const Queued& queued);
  void rearmHeartbeat() const;

  Database& d_;
  std::shared_ptr<IoThread> io_;  // keeps the thread running between two commands
  std::deque<Queued> commands_;   // the first one may be in flight
  bool allowRetry_ = true, onlyFinalHB_ = false;
  bool sessionServes_ = false;  // the session has answered a command
  std::unique_ptr<Connection> connection_;
  int number_ = 0;  // of the current connection; events of older ones are ignored
  int timer_ = 0;   // fixed steps since the command was sent, or since it waits for the disk
  int handshakeRetry_ = 0;
  double networkTimer_ = 0, nextRetryTimer_ = 0, liveTime_ = 0;  // seconds
  size_t totalBytes_ = 0;
  bool ipv6Only_ = false;
};

}  // namespace game
