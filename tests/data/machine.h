#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include "data/database.h"
#include "data/worker_pool.h"
#include "engine/files.h"
#include "engine/main_thread.h"
#include "engine/services.h"
#include "tests/folder.h"

namespace game {

// Lets fixed steps pass until the condition holds; false when it never does.
inline bool stepUntil(Nucleus& workers, const std::function<bool()>& condition) {
  for (int k = 0; k < 20000; ++k) {
    workers.update();
    engine::runMainThreadQueue();
    if (condition()) return true;
    std::this_thread::sleep_for(std::chrono::microseconds(500));
  }
  return false;
}

// A whole new player: each section holds {"count": ...}.
inline XSONObject newPlayer(std::string_view uuid, int64_t count = 0) {
  auto tree = XSONObject::obj();
  for (const auto& section : sections) tree.AddField(section.name, XSONObject::obj({{"count", count}}));
  auto info = tree["playerInfo"];
  info.SetField("uuid", uuid);
  info.SetField("username", "Mei");
  info.SetField("password", "lotus pond");
  info.SetField("serverTime", 1500000000000);
  return tree;
}

// Each account has a key of its own, which the server knows.
inline std::string keyOf(std::string_view uuid) { return std::string(uuid) + "ABCDEFGHIJKLM"; }

// One run of the game's storage. Its data folder remains for later runs.
struct Session {
  explicit Session(const std::filesystem::path& folder) : files(folder) {
    data.getKeys = [this](const BSONObject& account) {
      asked = account;
      data.aeskey = keyOf(account["uuid"].str());
    };
  }

  bool stepUntil(const std::function<bool()>& condition) {
    return game::stepUntil(workers, [&] {
      data.endFrame();
      return condition();
    });
  }
  bool save() {
    data.syncLocalDB();
    return stepUntil([&] { return data.isSecDBFullySync(); });
  }
  // Loads a player as the game does at its start: the account file, the key, the sections.
  std::optional<Database::Load> load(std::string_view uuid) {
    std::optional<Database::Load> result;
    if (!data.initFromEncryptedFile(uuid)) return result;
    data.continueInitFromEncryptedFile([&](Database::Load end) { result = end; });
    stepUntil([&] { return result.has_value(); });
    return result;
  }

  engine::Files files;
  std::unique_ptr<engine::KeyStore> keys = engine::fileKeyStore(files);
  Nucleus workers;
  Database data{workers, files, *keys};
  BSONObject asked;
};

}  // namespace game
