#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Files;
class KeyStore;
}  // namespace engine

namespace game {

// A player who is known on this machine.
struct Account {
  std::string uuid, username, password;
  std::string serverName = {};  // empty in files of early versions
  // What a guest wants to be called. Until the server has answered, nobody knows which holds.
  std::string newUsername = {}, newPassword = {};
};

// Whether an account may have this id, which becomes the name of its folder; the machine's keys have theirs
// beside it.
bool isAccountId(std::string_view uuid);

// The accounts of this machine: a file "auth.db" in the folder of each, which is named by its uuid. Passwords
// in it are sealed with a key that only this machine has. No other id has a folder.
class AccountFiles {
 public:
  AccountFiles(engine::Files& files, engine::KeyStore& keys) : files_(files), keys_(keys) {}

  // Early versions knew one account, in a folder "zev" and later "data". It gets a folder like the others.
  void moveOldFolders() const;

  std::vector<Account> all() const;  // without those that cannot be read
  std::optional<Account> read(std::string_view uuid) const;
  void write(const Account& account) const;  // throws when the disk refuses
  void remove(std::string_view uuid) const;  // with all that is kept of this player

 private:
  engine::Files& files_;
  engine::KeyStore& keys_;
};

}  // namespace game
