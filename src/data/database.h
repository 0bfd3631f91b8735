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
// A save holds all sections that changed, and a later load finds all of them or none. Main thread only.
class Database : public engine::Receiver {
 public:
  enum class Load {
    done,
    needReLogin,    // the files are broken, but name and password are known: the server still has everything
    localDBBroken,  // and not even the name is known
  };

  // All three must outlive it.
  Database(Nucleus& workers, engine::Files& files, engine::KeyStore& keys);
  ~Database();  // finishes the saves

  XSONObject db;                                // replaced only by `install` and by loading
  SectionMarks marks;                           // which sections changed since the last save
  XSONObject get(std::string_view path) const;  // get("playerInfo.money.curPoints")

  std::string username, uuid, password;
  int64_t serverTime = 0;  // milliseconds since 1970 on the server's clock
  // Until the time that a record notes, which lies one period ahead at most: not above 0 when it has come. A
  // time much further ahead was noted by a wrong clock, and has come too.
  int64_t timeLeft(const XSONObject& record, std::string_view member, int64_t period) const;
  // What is counted for a day of the game, or another period, begins anew; the record notes when.
  bool isNewDay(const XSONObject& record, std::string_view member, int64_t period = gameDayMs) const {
    return timeLeft(record, member, period) <= 0;
  }
  std::string aeskey;  // the account's permanent key, 16 letters; the server tells it before the tree comes

  // A new player's tree from the server takes the place of the old one; everything in it will be saved.
  void install(const XSONObject& player);

  // The account file, so that the player is known at the next start. Throws when the disk refuses.
  void writeAuthToFile(std::string_view serverName);

  // The player is called something else from now on; his tree follows when it is there.
  void rename(std::string_view newUsername, std::string_view newPassword);
  AccountFiles accounts;

  // A known player: first the account file, whose name and password ask the server for the key (`getKeys`);
  // once `aeskey` is there, the sections. False when there is no such account. A tree that comes from the
  // server meanwhile holds, and `loaded` is not called.
  bool initFromEncryptedFile(std::string_view uuid);
  void continueInitFromEncryptedFile(std::function<void(Load)> loaded);
  std::function<void(const BSONObject& account)> getKeys;
  // What this machine has of him, whether his tree is loaded or not; no node for a stranger.
  XSONObject kept(std::string_view uuid, std::string_view section) const;

  // Saves the sections that changed, at the end of the frame: whoever asks may be in the middle of a deed,
  // and no save holds the half of one. While one is being written, the next waits and takes what is new then.
  void syncLocalDB() { isAsked_ = true; }
  void endFrame();
  bool isSecDBFullySync() const { return !save_ && !isAsked_; }  // nothing is being written or waits for it
  void finishSaves();                                            // returns when all is on the disk
  // The number of the save that will hold what changes now; and whether that save is over, written or failed.
  int nextSave() const { return saves_ + (save_ ? 2 : 1); }
  bool isOver(int save) const { return isSecDBFullySync() || save <= saves_; }

  // Keys of server messages that are dealt with, each with its time. They move into playerInfo.syncKeys once
  // a save has brought them to the disk.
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
  std::shared_ptr<Save> save_;  // the one being written
  bool isAsked_ = false;        // for the next one
  int saves_ = 0;               // how many are over
  int load_ = 0;                // number of the last load; an older one is no longer wanted
};

}  // namespace game
