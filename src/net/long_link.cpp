#include "net/long_link.h"

#include "data/debug_log.h"
#include "engine/clock.h"
#include "engine/main_thread.h"
#include "net/connection.h"
#include "net/frame.h"
#include "net/remote_database_x.h"

namespace game {
namespace {

// Runs code that reads received data, which may be anything: errors are logged, but are no fault of the game.
template <class Call>
bool logged(Call call) {
  try {
    call();
    return true;
  } catch (const std::exception& error) {
    xDebug::logException(error);
    return false;
  }
}

}  // namespace

LongLink::LongLink(RemoteDatabaseX& r, std::string name, double firstHeartbeat)
    : r(r), name_(std::move(name)), heartbeatTimer_(firstHeartbeat) {}

LongLink::~LongLink() = default;

void LongLink::update() {
  constexpr double step = engine::GameClock::fixedStep;
  constexpr double connectMax = 8, writeMax = 8, heartbeatWaitingMax = 15;
  if (connecting_ && (connectTimer_ += step) >= connectMax) closeConnection();
  if (writing_ > 0 && (writeTimer_ += step) >= writeMax) closeConnection();
  if (heartbeatWaiting_ && (heartbeatWaitingTimer_ += step) >= heartbeatWaitingMax) {
    xDebug::logRemoteError(name_, ": no answer to the heartbeat");
    closeConnection();
  }
  timer_ += step;
  if (!server().known()) return;

  if (!isConnected) {
    if (timer_ <= retryTimer_) return;
    constexpr int growing = 6;
    constexpr double pause = 5, longestPause = 30;
    ++retryTimes_;
    retryTimer_ = timer_ + (retryTimes_ > growing ? longestPause : pause * retryTimes_);
    xDebug::logRemote(name_, ": connects, and again after ", retryTimer_, " s");
    return connect();
  }

  if (timer_ > heartbeatTimer_ && !heartbeatWaiting_) {
    heartbeatTimer_ = timer_ + heartbeatInterval;
    heartbeatWaiting_ = true;
    heartbeatWaitingTimer_ = 0;
    sendHeartbeat();
  }
  for (; !msgSendQueue_.empty(); msgSendQueue_.pop_front(), ++writing_)
    connection_->write(std::move(msgSendQueue_.front()));
}

void LongLink::connect() {
  const auto& address = server();
  xDebug::logRemote(name_, ": goes to ", address.host, " port ", address.port);
  connecting_ = true;
  connectTimer_ = 0;
  // Handles an event of the connection on the main thread, unless the connection was replaced meanwhile.
  const auto tell = [alive = alive(), number = ++number_, this](std::function<void()> what) {
    engine::onMainThread([=, this] {
      if (!alive.expired() && number == number_) what();
    });
  };
  Connection::Callbacks callbacks;
  callbacks.connected = [this, tell](bool) {
    tell([this] {
      connecting_ = false;
      isConnected = true;
      retryTimes_ = 0;
      xDebug::logRemote(name_, ": is connected");
      if (!logged([this] { greet(); })) closeConnection();
    });
  };
  callbacks.received = [this, tell, unpack = unpacker()](std::string_view bytes) {
    auto messages = std::make_shared<std::vector<Message>>();
    if (!logged([&] { *messages = unpack(bytes); })) throw BadFrame("what came is no message");
    if (messages->empty()) return;
    tell([this, messages] {
      for (auto& message : *messages) logged([&] { received(std::move(message)); });
    });
  };
  callbacks.written = [this, tell] {
    tell([this] {
      --writing_;
      writeTimer_ = 0;
    });
  };
  callbacks.ended = [this, tell](const std::string& why) {
    tell([this, why] {
      xDebug::logRemoteError(name_, ": ", why);
      closeConnection();
    });
  };
  connection_ = std::make_unique<Connection>(r.route(address), std::move(callbacks));
}

void LongLink::closeConnection() {
  connection_.reset();
  ++number_;
  msgSendQueue_.clear();
  writing_ = 0;
  isConnected = connecting_ = heartbeatWaiting_ = false;
  connectTimer_ = writeTimer_ = heartbeatWaitingTimer_ = 0;
}

void LongLink::heartbeatAnswered() {
  heartbeatWaiting_ = false;
  heartbeatWaitingTimer_ = 0;
}

BSONObject LongLink::withSender(const BSONObject& message) const {
  auto copy = message.exists() ? message.clone() : BSONObject::obj();
  copy.SetField("SenderVIPLv", r.value("vipLevel"));
  copy.SetField("SenderNation", r.value("nation"));
  copy.SetField("SenderName", r.value("username"));
  copy.SetField("SenderID", r.value("uuid"));
  return copy;
}

}  // namespace game
