#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "engine/signal.h"

namespace game {

class Connection;
class RemoteDatabaseX;
struct Address;

// A connection that stays open while the player plays. When it fails, or the server does not answer a
// heartbeat in time, it reconnects, with growing pauses. Main thread only.
class LongLink : public engine::Receiver {
 public:
  virtual ~LongLink();

  virtual void update();  // one fixed step
  void closeConnection();

  bool isConnected = false;
  double heartbeatInterval = 33;  // seconds

 protected:
  struct Message {
    BSONObject header, body;
  };
  using Unpack = std::function<std::vector<Message>(std::string_view bytes)>;

  LongLink(RemoteDatabaseX& r, std::string name, double firstHeartbeat);

  virtual const Address& server() const = 0;
  virtual void greet() = 0;             // sends the first messages of each connection
  virtual void sendHeartbeat() = 0;     // its answer must come within 15 seconds
  virtual Unpack unpacker() const = 0;  // called for each connection; its result runs on the I/O thread
  virtual void received(Message message) = 0;

  // Queues a message. `pack` builds its bytes on the I/O thread. Queued messages are lost when the link
  // fails.
  void send(std::function<std::string()> pack) { msgSendQueue_.push_back(std::move(pack)); }
  void heartbeatAnswered();
  BSONObject withSender(const BSONObject& message) const;  // a copy that says who sends it

  RemoteDatabaseX& r;

 private:
  void connect();

  const std::string name_;
  std::unique_ptr<Connection> connection_;
  int number_ = 0;  // of the current connection; events of older ones are ignored
  std::deque<std::function<std::string()>> msgSendQueue_;
  int writing_ = 0;  // messages given to the connection, but not sent yet
  bool connecting_ = false, heartbeatWaiting_ = false;
  int retryTimes_ = 0;
  double timer_ = 0, retryTimer_ = 0, heartbeatTimer_;                    // in seconds since the start
  double connectTimer_ = 0, writeTimer_ = 0, heartbeatWaitingTimer_ = 0;  // in seconds since each began
};

}  // namespace game
