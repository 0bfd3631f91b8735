#include "benchmarks/figure.h"
#include "benchmarks/late_player.h"
#include "data/ciphers.h"
#include "net/active_x.h"
#include "net/frame.h"
#include "server/server.h"
#include "tests/net/link_client.h"
#include "tests/net/other_end.h"

using bench::spinUntil;
using namespace game;

namespace {

const std::string key = "ABCDEFGHIJKLMNOP";

// A heartbeat of a late player with all sections that can be marked, except those in `playerInfo`.
const BSONObject& heartbeat() {
  static const auto heartbeat = [] {
    const auto player = bench::latePlayer();
    auto data = BSONObject::obj();
    for (const char* section : {"buildings", "units", "intel", "strategies", "buff", "missions", "bet",
                                "civilizations", "scrolls", "compoundScrolls", "items", "tasks", "interact"})
      data.SetField(section, player[section].clone());
    return BSONObject::obj({{"playerData", data}});
  }();
  return heartbeat;
}

double msForMegabyte(const std::function<void()>& call) {
  return 1000 * bench::secondsOf(call) * 1'000'000 / double(heartbeat().ToString().size());
}

}  // namespace

// Measured without the pauses between fixed steps.
FIGURE("net/small commands", "a second", bench::AtLeast{2500}) {
  const Folder folder;
  Server server({.state = folder.path});
  server.start();
  LinkClient client(LinkClient::at(server.port()));
  client.r.init();
  const auto update = [&] {
    if (!client.r.isBusy) client.r.update();
  };
  spinUntil([&] { return client.r.sessionStarted && !client.r.isQueued("getServerList"); }, update);
  constexpr int count = 100;
  const double seconds = bench::secondsOf([&] {
    for (int k = 0; k < count; ++k) {
      client.r.queue("getServerList");
      spinUntil([&] { return !client.r.isQueued("getServerList"); }, update);
    }
  });
  if (client.r.failedTimes > 0) throw std::runtime_error("a command failed");
  return count / seconds;
}

// A new player at the game's own pace: session, five data files, registration.
FIGURE("net/start to logged in", "s", bench::AtMost{0.6}) {
  const Folder folder;
  Server server({.state = folder.path});
  server.start();
  std::this_thread::sleep_for(std::chrono::seconds(2));  // the server generates its key first
  LinkClient client(LinkClient::at(server.port()));
  int files = 0;
  bool inside = false;
  client.r.getFileCallback = [&](const std::string&, const std::string&) { ++files; };
  client.r.answers.on("buildtrustSucceeded", [&](BSONObject) {
    for (const char* file :
         {"citiesHash", "countriesArray", "countriesHash", "countryCityMap", "countryCapitalMap"})
      client.r.queue("getFile", BSONObject::obj({{"fileName", file}}));
  });
  client.r.answers.on("autoRegisterSucceeded",
                      [&](BSONObject answer) { inside = answer["player"]["playerInfo"].exists(); });
  const auto begin = std::chrono::steady_clock::now();
  client.r.init();
  client.r.queue("autoRegister");
  auto next = begin;
  spinUntil([&] { return inside && files == 5; },
            [&] {
              std::this_thread::sleep_until(next += std::chrono::milliseconds(20));
              client.step();
            });
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

FIGURE("net/heartbeat of 1 MB", "ms both ways", bench::AtMost{15}) {
  const auto json = heartbeat().ToString();
  return msForMegabyte(
      [&] { bench::DoNotOptimize(decodeBody(encodeBody(std::string_view(json), key), key).value()); });
}

FIGURE("net/heartbeat on the main thread", "ms", bench::AtMost{1.5}) {
  return msForMegabyte([] { bench::DoNotOptimize(heartbeat().ToString()); });
}

// All messages must arrive, in their order.
FIGURE("net/chat messages", "a second", bench::AtLeast{200000}) {
  RawLinkEnd server;
  LinkClient client;
  client.d.db = BSONObject::Parse(R"({"playerInfo":{"nation":"US"},"interact":{"ubid":"b1"}})");
  client.r.msgServer = {"127.0.0.1", server.port()};
  ActiveX chat(client.r);
  chat.update();  // begins to connect; further steps would count as waiting time and end in a time-out
  spinUntil([&] { return server.accept(); });
  spinUntil([&] { return chat.isConnected; });

  struct : engine::Receiver {
  } reader;
  int64_t came = 0;
  chat.messageCame.connect(&reader, [&](Chat, const BSONObject& message) {
    if (message["n"].n() != came++) throw std::runtime_error("a message is missing");
  });
  constexpr int count = 20000;
  std::string stream;
  for (int n = 0; n < count; ++n)
    stream += withLength(gzip(BSONObject::obj({{"Type", "Msg"},
                                               {"GID", "World"},
                                               {"Channel", "World"},
                                               {"n", n},
                                               {"SenderName", "Mei"},
                                               {"Content", "The gate stands open tonight."}})
                                  .ToString()));
  const auto begin = std::chrono::steady_clock::now();
  std::thread speaker([&] { server.say(stream); });
  spinUntil([&] { return came == count; });
  speaker.join();
  return count / std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}
