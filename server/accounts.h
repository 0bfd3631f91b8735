#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "server/base/store.h"

namespace game::server {

// The first of the game servers that clients can choose from.
constexpr std::string_view defaultServer = "Olympus";

// A player's account as it is stored: the player's tree without the sections that all players share, the
// mailbox, the keys of commands and the password's hash.
class Account {
 public:
  explicit Account(const XSONObject& record) : record(record) {}

  std::string uuid() const { return info()["uuid"].str(); }
  std::string username() const { return info()["username"].str(); }
  std::string nation() const { return info()["nation"].str(); }
  std::string serverName() const { return record["serverName"].str(); }
  std::string ubid() const { return player()["interact"]["ubid"].str(); }

  XSONObject player() const { return record["player"]; }
  XSONObject info() const { return record["player"]["playerInfo"]; }
  XSONObject battles() const { return record["player"]["battles"]; }
  XSONObject mailbox() const { return record["mailbox"]; }
  XSONObject defenseReport(std::string_view urid) const;  // of an attack on the player; no node if unknown

  // The honour shown to the player. It leaves out what attacks still under way have won, as that would tell
  // how they end.
  int64_t shownHonour() const;

  // The only run of a client that may play this account, named by the session id with which the run began.
  std::string run() const { return record["run"].str(""); }
  void setPlayingRun(const std::string& run) { record.SetField("run", run); }

  // Whether a command with this key has been carried out before. Keys are remembered for two days, or longer
  // if the answer is still kept.
  bool knows(const std::string& key) const;
  void remember(const std::string& key, int64_t now);

  // A number of the player's tree as it was before the client booked this order's price. The client books
  // first, and a heartbeat may have reported the booking before the order arrives.
  int64_t numberBefore(const std::string& order, std::string_view path) const;

  // Adds a carried-out order to `playerInfo.openOrders`. Its answer may bring more than the client has
  // booked, so any of the player's devices asks for that answer, until a heartbeat reports that one has
  // processed it.
  void addOpenOrder(const std::string& order, const XSONObject& told);

  // Answers to commands with a key are kept for retries, also for those of a client that was restarted. An
  // answer is dropped once the player's heartbeats no longer list its order as open.
  XSONObject answerTo(const std::string& key) const;  // no node when there is none
  bool hasAnswered(const std::string& order) const;   // false when it was refused or has not arrived
  void keepAnswer(const std::string& key, const XSONObject& answer, int64_t now);
  void forgetAnswers(int64_t now);

  XSONObject record;
  std::string lastSentUBID;  // the player's brotherhood in the last heartbeat's answer
  int battlesSent = 0;       // how many of `newBattles` the last heartbeat's answer had
  size_t lastHeartbeat = 0;  // hash of the last heartbeat's body; 0 before the first
};

class Accounts {
 public:
  // Loads all accounts whose files are intact. `mend` adds what the records of older worlds lack.
  Accounts(Store& store, const std::function<void(const XSONObject& record)>& mend);

  Account* byId(std::string_view uuid) const;
  Account* byName(std::string_view username);
  Account& add(const XSONObject& record);  // id and name are those of its `player`
  void renamed(const std::string& before, Account& account);

  const std::map<std::string, std::unique_ptr<Account>, std::less<>>& all() const { return byId_; }

 private:
  static std::string fileOf(const std::string& uuid) { return "accounts/" + uuid + ".json"; }

  Store& store_;
  std::map<std::string, std::unique_ptr<Account>, std::less<>> byId_;
  std::map<std::string, Account*, std::less<>> byName_;
};

}  // namespace game::server
