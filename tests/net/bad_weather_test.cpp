#include <gtest/gtest.h>

#define ASIO_STANDALONE
#include <poll.h>

#include <asio.hpp>
#include <thread>

#include "engine/random.h"
#include "server/server.h"
#include "tests/net/link_client.h"

namespace game {
namespace {

using asio::ip::tcp;

// Stands between client and server and does to their messages what bad networks do, by a seed.
class Relay {
 public:
  Relay(uint16_t server, uint64_t seed) : server_(server), chance_(seed) {}
  ~Relay() {
    io_.stop();
    thread_.join();
  }
  int port() const { return acceptor_.local_endpoint().port(); }
  std::atomic<int> lost = 0;  // requests that will never be answered

 private:
  enum Weather {
    sunny,
    cutsRequest,
    cutsAnswer,
    garblesRequest,
    garblesAnswer,
    doublesRequest,
    doublesAnswer,
    delays,
    loses
  };

  void accept() {
    acceptor_.async_accept([this](std::error_code error, tcp::socket client) {
      if (error) return;
      const auto weather = chance_.fraction() < 0.5 ? sunny : Weather(chance_.whole(cutsRequest, loses + 1));
      carry(std::move(client), weather);
      accept();
    });
  }

  // One command: a request, then its answer. Whoever waits for more than there is gives up after a while.
  void carry(tcp::socket client, Weather weather) {
    std::error_code error;
    tcp::socket server(io_);
    server.connect({asio::ip::address_v4::loopback(), server_}, error);
    if (error) return;
    auto request = frameFrom(client, 5000);
    if (weather == cutsRequest) request.resize(size_t(chance_.whole(0, int64_t(request.size()))));
    if (weather == garblesRequest) garble(request);
    if (weather == doublesRequest) request += request;
    asio::write(server, asio::buffer(request), error);
    if (weather == cutsRequest || weather == loses) {
      if (weather == loses) {
        silent_.push_back(std::move(client));
        ++lost;
      }
      return;
    }
    auto answer = frameFrom(server, weather == garblesRequest ? 100 : 5000);
    const auto itself = "@" + std::to_string(server_);
    if (const auto at = answer.find(itself); at != answer.npos)
      answer.replace(at, itself.size(), "@" + std::to_string(port()));
    if (weather == cutsAnswer) answer.resize(size_t(chance_.whole(0, int64_t(answer.size()))));
    if (weather == garblesAnswer) garble(answer);
    if (weather == doublesAnswer) answer += answer;
    if (weather == delays) std::this_thread::sleep_for(std::chrono::milliseconds(chance_.whole(1, 300)));
    asio::write(client, asio::buffer(answer), error);
  }

  // As much of it as comes without a pause of so many milliseconds.
  static std::string frameFrom(tcp::socket& socket, int patience) {
    std::string bytes;
    for (size_t whole = 4; bytes.size() < whole;) {
      pollfd waiting{socket.native_handle(), POLLIN, 0};
      std::string more(whole - bytes.size(), '\0');
      std::error_code error;
      if (poll(&waiting, 1, patience) != 1) break;
      more.resize(socket.read_some(asio::buffer(more), error));
      if (error) break;
      bytes += more;
      if (bytes.size() != 4) continue;
      whole = 0;
      for (const unsigned char byte : bytes) whole = whole << 8 | byte;
      whole += 4;
    }
    return bytes;
  }

  void garble(std::string& bytes) {
    if (bytes.empty()) return;
    for (int64_t count = chance_.whole(1, 4); count > 0; --count)
      bytes[size_t(chance_.whole(0, int64_t(bytes.size())))] ^= char(chance_.whole(1, 256));
  }

  const uint16_t server_;
  engine::Random chance_;
  asio::io_context io_;
  tcp::acceptor acceptor_{io_, {asio::ip::address_v4::loopback(), 0}};
  std::vector<tcp::socket> silent_;
  std::thread thread_{[this] {
    accept();
    io_.run();
  }};
};

// A player who spends gems in bad weather. What has left the queue is done; a run that ended begins anew.
class Spender : public LinkClient {
 public:
  explicit Spender(Relay& relay) : LinkClient(at(relay.port())), relay_(relay) {
    for (const char* answer : {"autoRegisterSucceeded", "loginSucceeded"})
      r.answers.on(answer, this, &Spender::enter);
    begin();
  }

  // False when it does not get through.
  bool carryOut(const char* command, const BSONObject& parameter) {
    for (int runs = 0; runs < 50; ++runs) {
      if (pass([&] { return inside_; })) {
        r.queue(command, parameter);
        if (pass([&] { return !r.isQueued(command); })) return true;
      }
      ++restarts;
      inside_ = false;
      begin();
    }
    return false;
  }

  int restarts = 0;
  BSONObject player;  // as the server gave it

 private:
  void begin() {
    r.init();
    if (known_)
      r.queue("login", BSONObject::obj({{"username", d.username}, {"password", d.password}}));
    else
      r.queue("autoRegister");
  }

  void enter(BSONObject answer) {
    if (answer["request"].str() != "success") return;
    const auto info = answer["player"]["playerInfo"];
    d.uuid = info["uuid"].str();
    d.username = info["username"].str();
    d.password = info["password"].str();
    player = answer["player"];
    inside_ = known_ = true;
  }

  // Until the condition holds, or the run has ended.
  bool pass(const std::function<bool()>& condition) {
    while (!condition()) {
      if (!r.globalStatus) return false;
      const int lost = relay_.lost;
      step();
      while (r.isBusy && relay_.lost == lost) {
        std::this_thread::sleep_for(std::chrono::microseconds(100));
        engine::runHandedOver();
      }
      while (r.isBusy) r.update();  // nothing comes: the time-out
    }
    return true;
  }

  Relay& relay_;
  bool inside_ = false, known_ = false;
};

class BadWeather : public testing::TestWithParam<uint64_t> {};

TEST_P(BadWeather, NothingIsLostAndNothingIsBookedTwice) {
  const Folder folder;
  Server server({.state = folder.path});
  server.start();
  Relay relay(server.port(), GetParam());
  Spender client(relay);
  constexpr int count = 30;
  for (int k = 1; k <= count; ++k) {
    const auto spent = BSONObject::obj({{"usedGem", 1}});
    ASSERT_TRUE(client.carryOut("uploadSyncData",
                                BSONObject::obj({{"syncKey", engine::guid()}, {"reduceData", spent}})));
    auto units = client.player["units"].clone();
    units["navy"].SetField("own", k);
    ASSERT_TRUE(client.carryOut("trainUnits", units));
    if (k == count / 2) {  // its sessions are gone then
      server.stop();
      server.start();
    }
  }
  const auto player = server.player(client.d.username);
  EXPECT_EQ(player["playerInfo"]["gem"].n(), 500 - count);
  EXPECT_EQ(player["units"]["navy"]["own"].n(), count);
  EXPECT_GE(client.restarts, 1);
}

INSTANTIATE_TEST_SUITE_P(Seeds, BadWeather, testing::Values(1, 2));

}  // namespace
}  // namespace game
