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

// The client's commands to the server: they wait in a queue and travel one after the other, each on a
// connection of its own. What a command sends besides its parameter, and who gets its answer, stands in the
// catalogue.
//
//   r->answers.onSuccess("protectStartCallback", this, &Shields::protectStartCallback);
//   r->queue("protectStart", BSONObject::obj({{"addHours", 8}}));
//
// What costs something goes through the ledger in rules/, which pays when the queue took the command, and
// gives back when the server refuses or the command never leaves.
//
// A heartbeat is a command like the others. Given as a function, its payload is made when it leaves for the
// first time, so it holds what is true then; a repeat after a failure sends the same again:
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

  // True when the queue took the command; its own copy of the parameter waits with it. `refused` is called
  // once, in place of the answer's handler, when the server refuses or the command never leaves. A command
  // that costs something gets a key of its own, unless it has one from an earlier run.
  bool queue(std::string_view name, const BSONObject& parameter = {}, Refused refused = {},
             std::string syncKey = {});
  bool queue(std::string_view name, std::function<BSONObject()> parameter);
  bool isQueued(std::string_view name) const;   // waiting or out
  bool isAwaited(std::string_view name) const;  // the same, or its answer has not been dealt with
  bool isPaying() const;                        // one that costs something is awaited, or its price is told
  // The server has not heard yet of all that was changed here in the brotherhood and the council, or its word
  // is not read yet. The answer that is being dealt with does not count.
  bool isSharing() const;

  bool trainUnits(const BSONObject& units) { return queue("trainUnits", units); }
  bool uploadSyncData(std::string_view syncKey, const BSONObject& reduceData) {
    return queue("uploadSyncData",
                 BSONObject::obj({{"syncKey", syncKey}, {"reduceData", reduceData.clone()}}));
  }

  Answers answers;

  // What the server must know of the order with this key, as members of its body: they go with it, so that it
  // is paid once, and brings all that it should, whatever happens behind it.
  std::function<BSONObject(std::string_view syncKey)> termsOf = [](auto) { return BSONObject::obj(); };

  // A file that was asked for with "getFile".
  std::function<void(const std::string& fileName, const std::string& bytes)> getFileCallback;

  // A heartbeat ended without an answer: it failed, was interrupted, or was taken from the queue.
  std::function<void()> heartbeatOver;

  void update();  // one fixed step

  // What the wait screen goes by.
  bool isBusy = false;         // a command is out
  double busySeconds() const;  // for how long
  std::string currentCommand;  // the one out, or the last
  int failedTimes = 0;         // since `init`
  void commandFailed();        // the player has waited long enough: try again soon

  // For the way out of the game. What never left is given back, and only heartbeats leave from now on; with
  // haste a failed one is tried again without a pause.
  void leave(bool inHaste);
  void clearCommands();  // all but heartbeats; the one that is out is interrupted

 private:
  struct Queued {
    const Command* command = nullptr;
    BSONObject parameter = {};
    std::function<BSONObject()> make = {};  // gives the parameter when the command first leaves
    Refused refused = {};
    std::string syncKey = {};  // by which the server knows a repeat
    bool out = false;          // it may have reached the server
    int save = 0;              // that holds what it costs
  };

  bool enqueue(std::string_view name, Queued queued);
  Queued takeFirst();
  void start();
  std::string bodyOf(Queued& queued);
  void delivered(Delivery& answer);
  void accept(const Delivery& answer);
  void openAgain();
  void handOn(Delivery& answer);
  void takeKeys(const Queued& queued, const BSONObject& body);
  void commandInterrupted();
  void timedOut();
  void hangUp();
  void refuse();  // the command can't be sent at all
  static void giveBack(const Queued& queued);
  void rearmHeartbeat() const;

  Database& d_;
  std::shared_ptr<IoThread> io_;  // stays between two commands
  std::deque<Queued> commands_;   // the first is the one that is out
  bool allowRetry_ = true, onlyFinalHB_ = false;
  bool sessionServes_ = false;  // a command has been answered in it
  std::unique_ptr<Connection> connection_;
  int number_ = 0;  // of the connection; what an older one still tells is ignored
  int timer_ = 0;   // fixed steps since the command left, or for which it waits for the disk
  int handshakeRetry_ = 0;
  double networkTimer_ = 0, nextRetryTimer_ = 0, liveTime_ = 0;  // seconds
  size_t totalBytes_ = 0;
  bool ipv6Only_ = false;
};

}  // namespace game
