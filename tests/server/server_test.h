#pragma once

#include <gtest/gtest.h>

#include "come_back.h"
#include "engine/files.h"
#include "test_client.h"

namespace game {

constexpr int64_t minute = 60'000, hour = 60 * minute;

inline XSONObject obj(std::initializer_list<std::pair<std::string_view, XSONObject>> members = {}) {
  return XSONObject::obj(members);
}

// A new world whose clock stands still. Each test file names this fixture after its subject.
class ServerTest : public testing::Test {
 protected:
  ServerTest() { server.start(); }

  static std::string resultOf(const XSONObject& answer) {
    return answer["request"].str("") + answer["failReason"].str("");
  }

  void restartServer() { comeBack(server); }

  // Stops the server for this long.
  void stopServerFor(int64_t milliseconds) {
    const auto opens = server.now() + milliseconds;
    server.stop();
    engine::Files(folder.path).write("time.txt", std::to_string(opens));
    restartServer();
  }

  // Changes a file of the world; the server must be stopped.
  void rewrite(const char* name, const std::function<void(XSONObject)>& change) const {
    const engine::Files files(folder.path);
    const auto tree = XSONObject::Parse(*files.read(name));
    change(tree);
    files.write(name, tree.ToString());
  }

  Folder folder;
  Server server{{.state = folder.path, .clockRate = 0, .readyCity = true}};
};

}  // namespace game
