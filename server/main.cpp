// The server as a program of its own.
#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <map>
#include <stdexcept>
#include <string>

#include "server/server.h"

namespace {

constexpr const char* help = R"(war-server: a small game server with a sample world
  --state FOLDER       where the world is kept (war-world)
  --bind ADDRESS       127.0.0.1
  --port N             commands, 7001
  --chat-port N        7002
  --map-port N         7003
  --clock-rate X       how many times as fast the world's time runs, 1
  --short-times N      divides the times of the tables, and hurries marches and the world war, 1
  --seed N             of the world's chance, 1
  --latest-version V   the only client version that may play, such as 1.1; any, unless given
  --latest-url URL     where the others find it
  --password TEXT      of the ready accounts settler, captain and emperor (or WAR_SERVER_PASSWORD)
)";

// Returns a parser that stores an option's value in `into`, and throws unless that is a number >= 0.
template <class Number>
std::function<void(const std::string&)> number(Number& into) {
  return [&into](const std::string& text) {
    const char* last = text.data() + text.size();
    const auto [end, fault] = std::from_chars(text.data(), last, into);
    if (fault != std::errc() || end != last || text[0] < '0' || text[0] > '9')
      throw std::invalid_argument("no such number");
  };
}

}  // namespace

int main(int count, char** words) {
  game::ServerOptions options{.state = "war-world", .port = 7001, .chatPort = 7002, .mapPort = 7003};
  if (const char* password = std::getenv("WAR_SERVER_PASSWORD")) options.password = password;
  const std::map<std::string, std::function<void(const std::string&)>> flags = {
      {"--state", [&](const std::string& text) { options.state = text; }},
      {"--bind", [&](const std::string& text) { options.bind = text; }},
      {"--port", number(options.port)},
      {"--chat-port", number(options.chatPort)},
      {"--map-port", number(options.mapPort)},
      {"--clock-rate", number(options.clockRate)},
      {"--short-times", number(options.shortTimes)},
      {"--seed", number(options.seed)},
      {"--latest-version", [&](const std::string& text) { options.latestVersion = text; }},
      {"--latest-url", [&](const std::string& text) { options.latestUrl = text; }},
      {"--password", [&](const std::string& text) { options.password = text; }}};
  try {
    for (int k = 1; k < count; k += 2) {
      const auto flag = flags.find(words[k]);
      if (flag == flags.end() || k + 1 == count) {
        std::fputs(help, stderr);
        return 2;
      }
      try {
        flag->second(words[k + 1]);
      } catch (const std::logic_error&) {  // the option needs a number
        throw std::runtime_error(flag->first + " cannot be " + words[k + 1]);
      }
    }

    // Blocked before the server starts its thread, so that only `sigwait` below gets these signals.
    sigset_t ends;
    sigemptyset(&ends);
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, signal);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);

    game::Server server(options);
    server.start();
    std::printf("serving on %s@%d\n", options.bind.c_str(), server.port());
    std::fflush(stdout);
    int signal = 0;
    sigwait(&ends, &signal);
    server.stop();
  } catch (const std::exception& fault) {
    std::fprintf(stderr, "war-server: %s\n", fault.what());
    return 1;
  }
}
