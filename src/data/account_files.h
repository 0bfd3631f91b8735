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

// A player's account as saved on this machine.
struct Account {
  std::string uuid, username, password;
  std::string serverName = {};  // empty in files of early versions
  // The name and password that a guest has asked for, kept until the server has answered: until then either
  // pair may be the valid one.
  std::string newUsername = {}, newPassword = {};
};

// Whether `uuid` can be an account's id, which becomes the name of its folder. "keys" can't: that folder
// holds this machine's keys.
bool isAccountId(std::string_view uuid);

// The accounts saved on this machine. Each has a folder named by its uuid, with a file "auth.db"; passwords
// in it are encrypted with a key that only this machine has. Ids that `isAccountId` refuses never become a
// path.
//
// Nobody else knows a guest's password, so a damaged file must not lose it: "auth.copy" has the whole text of
// "auth.db", sealed, and `read` repairs whichever of the two is damaged.
class AccountFiles {
 public:
  AccountFiles(engine::Files& files, engine::KeyStore& keys) : files_(files), keys_(keys) {}

  // Early versions kept their only account in a folder "zev", later "data": renames that folder to the
  // account's uuid.
  void moveOldFolders() const;

  std::vector<Account> all() const;  // skips accounts that cannot be read
  std::optional<Account> read(std::string_view uuid) const;
  void write(const Account& account) const;  // throws when the file cannot be written
  void remove(std::string_view uuid) const;  // deletes the account's folder with all saved data

 private:
  void write(std::string_view uuid, std::string_view text) const;  // the file and its copy

  engine::Files& files_;
  engine::KeyStore& keys_;
};

}  // namespace game
