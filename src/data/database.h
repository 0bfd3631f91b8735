#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "data/account_files.h"
#include "data/durations.h"
#include "data/sections.h"
#include "data/xson_object.h"
#include "engine/signal.h"

namespace game {

class Nucleus;

// The player's state on this machine: the tree `db` with its 28 sections, the account, and the files of both.
// A save is atomic: a later load finds all of its changes or none. Main thread only.
class Database : public engine::Receiver {
 public:
  enum class Load {
    done,
    needReLogin,    // the files are damaged, but name and password are known: the server still has everything
    localDBBroken,  // the files are damaged, and the name is unknown, too
  };

  // All three arguments must outlive the database.
  Database(Nucleus& workers, engine::Files& files, engine::KeyStore& keys);
  ~Database();  // finishes the saves

  XSONObject db;                                // replaced only by `install` and by loading
  SectionMarks marks;                           // which sections changed since the last save
  XSONObject get(std::string_view path) const;  // get("playerInfo.money.curPoints")

  std::string username, uuid, password;
  int64_t serverTime = 0;  // milliseconds since 1970 on the server's clock
  // Milliseconds until the time that `record` keeps in `member`; 0 or less when it has passed. Such a time
  // lies at most one `period` ahead: a time much further ahead was set by a wrong clock, and counts as
  // passed.
  int64_t timeLeft(const XSONObject& record, std::string_view member, int64_t period) const;
  // Whether a daily counter must be reset: `record` keeps the time of the next reset in `member`. Counters
  // with another `period` than a day work the same way.
  bool isNewDay(const XSONObject& record, std::string_view member, int64_t period = gameDayMs) const {
    return timeLeft(record, member, period) <= 0;
  }
  std::string aeskey;  // encrypts the account's files: 16 letters, sent by the server before the tree

  // Replaces `db` by a tree that the server has sent, and marks all its sections for the next save.
  void install(const XSONObject& player);

  // Writes the account file, so that the player is known at the next start. Throws when it cannot be written.
  void writeAuthToFile(std::string_view serverName);

  // Sets a new name and password, also in the tree if there is one. Does not write the account file.
  void rename(std::string_view newUsername, std::string_view newPassword);
  AccountFiles accounts;

  // Load a player who is known on this machine. `initFromEncryptedFile` reads the account file and requests
  // the key from the server with `getKeys`; false when there is no such account. Once `aeskey` is set,
  // `continueInitFromEncryptedFile` reads the sections and calls `loaded`, unless `install` or another load
  // was faster.
  bool initFromEncryptedFile(std::string_view uuid);
  void continueInitFromEncryptedFile(std::function<void(Load)> loaded);
  std::function<void(const BSONObject& account)> getKeys;
  // One section of an account: from `db` if that account is loaded, else from its files. No node for an
  // unknown account.
  XSONObject kept(std::string_view uuid, std::string_view section) const;

  // Requests a save of the changed sections. It begins at the end of the frame, so that no save contains half
  // of an operation. While another save is being written, the new one waits, and then includes all changes up
  // to its own beginning.
  void syncLocalDB() { isSaveRequested_ = true; }
  void endFrame();
  bool isSecDBFullySync() const { return !save_ && !isSaveRequested_; }  // no save is running or requested
  void finishSaves();  // returns when the requested saves are over
  // `nextSave` is the number of the save that will contain what changes now; `isOver` tells whether that save
  // has ended, written or failed.
  int nextSave() const { return saves_ + (save_ ? 2 : 1); }
  bool isOver(int save) const { return isSecDBFullySync() || save <= saves_; }

  // Keys of server messages that were handled, with their times. They move into playerInfo.syncKeys once a
  // save has written them to the disk.
  BSONObject ramSynckeys = BSONObject::obj();

  // For developers: saves also write each section as readable text, and a load prefers it.
  bool allowDebugDB = false;

 private:
  struct Save;
  void beginSave();
  void endSave(const std::shared_ptr<Save>& save);
  void rememberSaved(const BSONObject& keys);
  void take(const XSONObject& tree);

  std::string folder_, key_;  // of the account whose tree `db` is
  Nucleus& workers_;
  engine::Files& files_;
  std::shared_ptr<Save> save_;    // the one being written
  bool isSaveRequested_ = false;  // another save was requested
  int saves_ = 0;                 // how many saves have ended
  int load_ = 0;                  // number of the last load; the results of older ones are ignored
};

}  // namespace game
