#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <thread>

#include "data/database.h"
#include "data/worker_pool.h"
#include "engine/files.h"
#include "engine/main_thread.h"
#include "engine/services.h"
#include "net/remote_database_x.h"
#include "tests/folder.h"

namespace game {

// As much of the client as its links need: no rules, no screen.
struct LinkClient {
  explicit LinkClient(LinkSettings settings = {}) : r(d, std::move(settings)) {
    engine::becomeMainThread();
    d.username = "settler";
    d.uuid = "u1";
    d.password = "secret";
    r.provide("serverName", [this] { return serverName; });
    r.provide("gameSettingsVersion", [] { return 1; });
    r.provide("vipLevel", [] { return 3; });
    r.provide("clientLng", [] { return "EN"; });
    r.provide("preferLng", [] { return ""; });
    for (const char* answerName : {"buildtrustSucceeded", "getServerListSucceeded"})
      r.answers.on(answerName, [](const BSONObject&) {});
  }
  static LinkSettings at(int port) {
    LinkSettings settings;
    settings.gatewayPort = port;
    return settings;
  }

  void step() {
    engine::runMainThreadQueue();
    r.update();
  }
  // Waits until the command in flight has ended. The client's clock stands still meanwhile, so a slow machine
  // causes no time-outs.
  void settle() {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (r.isBusy && std::chrono::steady_clock::now() < end) {
      std::this_thread::sleep_for(std::chrono::microseconds(100));
      engine::runMainThreadQueue();
    }
  }
  void steps(int count) {
    for (; count > 0; --count) {
      step();
      settle();
    }
  }

  std::string serverName = "Olympus";
  Folder folder;
  engine::Files files{folder.path};
  std::unique_ptr<engine::KeyStore> keys = engine::fileKeyStore(files);
  Nucleus workers;
  Database d{workers, files, *keys};
  RemoteDatabaseX r;
};

}  // namespace game
