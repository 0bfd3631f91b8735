#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

namespace game {

// Settings of a server, given when it starts.
struct ServerOptions {
  std::filesystem::path state{};  // the folder that holds the world; a new one gets a new world
  std::string bind = "127.0.0.1";
  uint16_t port = 0;  // commands; 0 takes any free one
  uint16_t chatPort = 0;
  uint16_t mapPort = 0;
  double clockRate = 1;  // 0: the clock stands still until `advance`
  int shortTimes = 1;    // divides every duration of the generated tables
  uint64_t seed = 1;
  std::string password = "secret";  // of the ready accounts settler, captain and emperor
  bool readyCity = false;           // newcomers find a small city; else an empty ground and the tutorial
  std::string latestVersion{};      // clients of other versions are refused; empty: all may play
  std::string latestUrl{};          // where refused clients find it
};

}  // namespace game
