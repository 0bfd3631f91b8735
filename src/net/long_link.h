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

// A connection that stays open while the player plays. It connects again by itself, with growing pauses, and
// drops whatever does not answer its heartbeat. Main thread only.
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
  virtual void greet() = 0;             // the first messages of every connection
  virtual void sendHeartbeat() = 0;     // its answer must come within 15 seconds
  virtual Unpack unpacker() const = 0;  // one a connection; it works on the I/O thread
  virtual void received(Message message) = 0;

  // `pack` makes the bytes on the I/O thread. What waits when the link fails is lost.
  void send(std::function<std::string()> pack) { msgSendQueue_.push_back(std::move(pack)); }
  void heartbeatAnswered();
  BSONObject withSender(const BSONObject& message) const;  // a copy that says who sends it

  RemoteDatabaseX& r;

 private:
  void connect();

  const std::string name_;
  std::unique_ptr<Connection> connection_;
  int number_ = 0;  // of the connection; what an older one still tells is ignored
  std::deque<std::function<std::string()>> msgSendQueue_;
  int writing_ = 0;  // messages given to the connection that have not left
  bool connecting_ = false, heartbeatWaiting_ = false;
  int retryTimes_ = 0;
  double timer_ = 0, retryTimer_ = 0, heartbeatTimer_;                    // seconds since the start
  double connectTimer_ = 0, writeTimer_ = 0, heartbeatWaitingTimer_ = 0;  // how long each lasts
};

}  // namespace game
