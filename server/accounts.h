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

// One player of this server, with all that the disk keeps of him: his tree without what all players share,
// his mailbox, his keys and the hash of his password.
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
  XSONObject defenseReport(std::string_view urid) const;  // of an attack on him; no node for an unknown one

  // His honour as he sees it: what an army brings that is still fighting would tell him how it ends.
  int64_t toldHonour() const;

  // The only run of a client that may play, by the session that it began with.
  std::string run() const { return record["run"].str(""); }
  void letPlay(const std::string& run) { record.SetField("run", run); }

  // A command's own key: known ones were carried out before. They are kept for two days, and as long as their
  // answer is.
  bool knows(const std::string& key) const;
  void remember(const std::string& key, int64_t now);

  // A number of his tree without what he has booked for this order. His game books before it sends the order,
  // and a heartbeat may have told of the booking already: he still has what the order is going to take.
  int64_t numberBefore(const std::string& order, std::string_view path) const;

  // An order of his that was carried out. Its answer may bring more than the order has booked, so whichever
  // of his devices goes on from here asks for it, until a heartbeat tells that one has dealt with it.
  void keepOpen(const std::string& order, const XSONObject& told);

  // What a command with a key was answered is given again, also to a client that has been closed meanwhile,
  // as long as that has not dealt with it: its heartbeats name the orders that are open.
  XSONObject answerTo(const std::string& key) const;  // no node when it is gone
  bool hasAnswered(const std::string& order) const;   // false for one that was refused, or has not come yet
  void keepAnswer(const std::string& key, const XSONObject& answer, int64_t now);
  void forgetAnswers(int64_t now);

  XSONObject record;
  std::string heardUBID;     // his brotherhood, as the last heartbeat's answer said
  int battlesSent = 0;       // of `newBattles`, with the last heartbeat's answer
  size_t lastHeartbeat = 0;  // what it said, as a hash
};

class Accounts {
 public:
  // All that the disk holds. `mend` gives a record what it lacks, or throws: then it is set aside. `isWhole`
  // is false for what was left of a damaged file.
  Accounts(Store& store, const std::function<void(const XSONObject& record, bool isWhole)>& mend);

  Account* byId(std::string_view uuid) const;
  Account* byName(std::string_view username);
  Account& add(const XSONObject& record);  // its `player` names it
  void renamed(const std::string& before, Account& account);

  const std::map<std::string, std::unique_ptr<Account>, std::less<>>& all() const { return byId_; }

 private:
  static std::string fileOf(const std::string& uuid) { return "accounts/" + uuid + ".json"; }

  Store& store_;
  std::map<std::string, std::unique_ptr<Account>, std::less<>> byId_;
  std::map<std::string, Account*, std::less<>> byName_;
};

}  // namespace game::server
