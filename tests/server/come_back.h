#pragma once

#include <chrono>
#include <exception>
#include <thread>

#include "server/server.h"

namespace game {

// Restarts a stopped server. Another program's connection may have taken its port for a moment.
inline void comeBack(Server& server) {
  for (int left = 1000; left > 0; --left) {
    try {
      return server.start();
    } catch (const std::exception&) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
  }
  server.start();
}

}  // namespace game
