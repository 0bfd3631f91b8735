#pragma once

#define ASIO_STANDALONE
#include <asio.hpp>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "data/ciphers.h"
#include "net/frame.h"

namespace game {

// A server of commands that does exactly what a test tells it, faults included.
class FakePeer {
 public:
  // What goes back for one request: bytes, and whether the connection stays open afterwards.
  struct Reply {
    std::string bytes;
    bool silent = false;
  };
  using Script = std::function<Reply(const BSONObject& header, const BSONObject& body)>;

  FakePeer()
      : thread_([this] {
          accept();
          io_.run();
        }) {}
  ~FakePeer() {
    io_.stop();
    thread_.join();
  }

  int port() const { return acceptor_.local_endpoint().port(); }
  std::string uri() const { return "127.0.0.1@" + std::to_string(port()); }

  // From now on, requests of this service ("mia", "bluemoon", "sandbird" for those without one) get this.
  void on(const std::string& service, Script script) {
    const std::lock_guard hold(lock_);
    scripts_[service] = std::move(script);
  }

  // A plain answer: the header that every one needs, and a body.
  Reply answer(std::string_view json, const BSONObject& more = BSONObject::obj()) const {
    auto header = BSONObject::obj({{"c", "bluebird"}, {"xioServerURI", uri()}});
    header.Merge(more);
    return {encodeFrame(header, encodeBody(json, key_))};
  }

  // The services asked for, in their order.
  std::string heard() const {
    const std::lock_guard hold(lock_);
    return heard_;
  }

 private:
  void accept() {
    acceptor_.async_accept([this](std::error_code error, asio::ip::tcp::socket socket) {
      if (error) return;
      serve(std::move(socket));
      accept();
    });
  }

  void serve(asio::ip::tcp::socket socket) {
    FrameReader reader;
    std::string bytes(1 << 16, '\0');
    std::optional<Frame> frame;
    std::error_code error;
    while (!frame) {
      const auto count = socket.read_some(asio::buffer(bytes), error);
      if (error) return;
      reader.feed({bytes.data(), count});
      frame = reader.next();
    }
    const auto reply = answerTo(*frame);
    asio::write(socket, asio::buffer(reply.bytes), error);
    if (reply.silent) open_.push_back(std::move(socket));
  }

  Reply answerTo(const Frame& frame) {
    const auto stage = frame.header["c"].str();
    const auto body = frame.body.empty() ? BSONObject::obj() : decodeBody(frame.body, key_).value();
    const auto service = body["serviceClass"].str(stage);
    Script script;
    {
      const std::lock_guard hold(lock_);
      heard_ += service + " ";
      if (const auto found = scripts_.find(service); found != scripts_.end()) script = found->second;
    }
    if (script) return script(frame.header, body);
    if (stage == "mia")
      return {
          encodeFrame(BSONObject::obj({{"c", "mia"}, {"xioServerURI", uri()}, {"msgServerURI", ""}}), "")};
    if (stage == "bluemoon")
      return {encodeFrame(BSONObject::obj({{"c", "bluemoon"},
                                           {"sessionID", "s1"},
                                           {"xmlPubicKey", rsa().publicXml()},
                                           {"versionAllow", true},
                                           {"allowIPV6", false},
                                           {"xioServerURI", uri()},
                                           {"msgServerURI", ""}}),
                          "")};
    if (stage == "sandbird") key_ = rsa().decrypt(fromBase64(frame.header["r"].str()).value()).value();
    return answer(R"({"request":"success"})");
  }

  static const RsaKey& rsa() {
    static const RsaKey key;
    return key;
  }

  asio::io_context io_;
  asio::ip::tcp::acceptor acceptor_{io_, {asio::ip::address_v4::loopback(), 0}};
  std::vector<asio::ip::tcp::socket> open_;
  std::string key_;
  mutable std::mutex lock_;
  std::map<std::string, Script> scripts_;
  std::string heard_;
  std::thread thread_;  // last: it uses all the others
};

}  // namespace game
