#include "data/durations.h"
#include "data/elements.h"
#include "data/member_at.h"
#include "data/name_lists.h"
#include "engine/log.h"
#include "net/heartbeat_table.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/brotherhoods/council.h"
#include "server/commands.h"
#include "server/map/battlefields.h"
#include "server/ready/complete_player.h"

namespace game::server {
namespace {

// Members of `playerInfo` that only the server changes, whatever clients report.
const Names own = {"uuid",   "username",   "password",   "permKey",  "memKey",         "isAuto",
                   "nation", "createTime", "serverTime", "location", "thronePositions"};

// Takes over a member that a client reports, unless its type differs from the old one. `defaults` is the
// same place in a new player's tree.
void take(XSONObject into, const std::string& name, const XSONObject& value, const XSONObject& defaults) {
  const auto old = into[name];
  if (old.exists() && old.type() != value.type()) return;
  const auto told = value.clone();
  if (const auto members = defaults.exists() ? defaults[name] : XSONObject(); members.exists())
    fillMissing(told, members, old);  // else members that one device lacks would be lost on all
  into.SetField(name, told);
}

void takeEntries(XSONObject into, const XSONObject& entries, const XSONObject& defaults) {
  if (!entries.IsObject()) return;
  for (const auto& [name, value] : entries) take(into, name, value, defaults);
}

void takeOne(const World& world, const Account& account, const std::string& name, const XSONObject& value) {
  const auto* row = findHeartbeatRow(name);
  if (!row) {
    if (name.starts_with("with") || isOneOf(own, name)) return;
    engine::log().error("server: a heartbeat tells of \"" + name + "\", which its table does not have");
    return take(account.info(), name, value, world.newcomer["playerInfo"]);
  }
  if (row->path.empty()) return;
  if (name == "buildings" && !areBuildingsAllowed(value, account.player()[name], world.tables["Buildings"]))
    return engine::log().error("server: nobody can have the buildings of " + account.username());
  const auto dot = row->path.rfind('.');
  const bool isSection = dot == row->path.npos;
  const auto parentOf = [&](const XSONObject& player) {
    return isSection ? player : memberAt(player, row->path.substr(0, dot));
  };
  const auto parent = parentOf(account.player()), defaults = parentOf(world.newcomer);
  const auto place = std::string(isSection ? row->path : row->path.substr(dot + 1));
  if (name == "interact") {
    for (const auto& member : sentInteractEntries)
      if (value[member].exists()) take(parent[place], std::string(member), value[member], defaults[place]);
  } else if (row->when == HeartbeatRow::When::entries) {
    takeEntries(parent[place], value, defaults[place]);
  } else {
    take(parent, place, value, defaults);
  }
}

// Dates letters when they are first sent to one of the player's devices: those that came while the player was
// away must not expire unseen.
void dateLetters(const World& world, const Account& account) {
  for (auto [none, letter] : account.mailbox())
    if (!letter.HasField("hide")) letter.AddField("timeStamp", world.now());
}

// Dates letters anew that have a later date than the client's last report: the answer that brought them may
// have been lost. Also, older servers dated letters when they were written.
void renewLetters(const World& world, const Account& account) {
  const auto heard = account.info()["lastServerTime"].n();
  for (auto [none, letter] : account.mailbox())
    if (letter["timeStamp"].n(0) > heard) letter.SetField("timeStamp", world.now());
}

// Removes letters that the player has claimed or deleted on one device, or that are older than two days. All
// others are sent to each device.
void dropLetters(const Account& account, int64_t now) {
  auto mailbox = account.mailbox();
  for (int k = mailbox.Count() - 1; k >= 0; --k)
    if (const auto letter = mailbox[k];
        letter["timeStamp"].exists() && (letter["timeStamp"].n() < now - 2 * dayMs ||
                                         account.info()["syncKeys"].HasField(letter["umid"].str())))
      mailbox.RemoveAt(k);
}

// Keys of hidden letters that the server's copy of the tree has booked. They stay in `syncKeys` until the
// client has confirmed the letters, so that another device does not book them again. Letters that only the
// client can book must not get there.
Names bookedLetters(const Account& account) {
  Names keys;
  for (const auto& [none, letter] : account.mailbox())
    if (letter["syncKey"].exists() && account.info()["syncKeys"].HasField(letter["syncKey"].str()))
      keys.push_back(letter["syncKey"].str());
  return keys;
}

// Only the client knows the reports of spies: the server keeps them for the player's other devices. Code that
// reads the reports relies on "handled" and "validTimestamp".
void takeSpyReports(const Account& account, const XSONObject& told) {
  const auto reports = account.battles()["attackReports"];
  for (const auto& [none, report] : told) {
    if (report["mode"].str("") != "spyMarch") continue;
    if (elementWith(reports, "urid", report["urid"].str("")).exists()) continue;
    auto kept = report.clone();
    add(kept, {{"handled", true}, {"validTimestamp", report["validTimestamp"].n(0)}});
    Opponents::append(reports, kept);
  }
}

void mergeReport(World& world, const Account& account, const XSONObject& playerData) {
  const auto battles = account.battles()["battleCount"].n();
  const auto booked = bookedLetters(account);
  for (const auto& [name, value] : playerData) takeOne(world, account, name, value);
  // Computer players act for a president who has not been heard of lately, so nobody may play in advance.
  if (auto heard = account.info()["lastServerTime"]; heard.n() > world.now() + hourMs)
    heard.SetNumber(world.now());
  if (const auto reports = playerData["spyReports"]; reports.exists()) takeSpyReports(account, reports);
  addFirstBattleHonour(account.player(), battles);
  engine::guarded("server: a player's report",
                  [&] { completePlayer(account.player(), world.tables["Buildings"]); });
  dropLetters(account, world.now());
  world.battlefields->heard(account.uuid(), account.info()["syncKeys"]);
  for (const auto& key : booked) account.info()["syncKeys"].AddField(key, world.now());
}

// The `battles` section without `attackReports` and `defenseReports`, which the client keeps itself and never
// takes from here.
XSONObject battlesOf(const Account& account) {
  auto battles = obj();
  for (const auto& [name, value] : account.battles())
    if (name != "attackReports" && name != "defenseReports") battles.SetField(name, value.clone());
  battles.SetField("gloryMedals", account.shownHonour());
  return battles;
}

XSONObject news(const Request& r, bool lastArrived) {
  auto& account = r.account();
  auto& world = r.world;
  dateLetters(world, account);
  const auto mailbox = account.mailbox();
  // Before `battlesOf`, which shows only the honour of attacks that this marks as over.
  const auto newBattles = world.opponents.news(account, lastArrived);
  auto update = obj({{"serverTime", world.now()},
                     {"battles", battlesOf(account)},
                     {"newBattles", newBattles},
                     {"newFriendRequest", false},
                     {"newFriendGift", false},
                     {"newMsg", mailbox.Count() > 0},
                     {"newThronePositions", account.info()["thronePositions"].clone()}});
  if (mailbox.Count() > 0) update.SetField("messages", mailbox.clone());
  if (const auto invited = account.player()["interact"]["invited"].n(); invited > 0)
    add(update, {{"interact", true}, {"invited", invited}});
  auto answer = success({{"playerUpdate", update}});

  const auto ubid = account.lastSentUBID = account.ubid();
  const auto data = r.body["playerData"];
  if (data.exists() && data["localUBID"].str(ubid) != ubid) {
    update.SetField("ubid", ubid);
    if (!ubid.empty()) answer.SetField("newBrotherhoodData", world.brotherhoods->whole(ubid));
  } else if (!ubid.empty()) {
    answer.SetField("brotherhoodUpdate", success({{"brotherhood", world.brotherhoods->current(ubid)}}));
  }
  answer.SetField("councilUpdate", world.council->shown());
  for (const auto& [language, newer] : world.texts) {
    const auto version = language + "Version";  // clients send the versions of the languages that they have
    if (data.exists() && data[version].exists() && data[version].n() < newer["version"].n())
      add(update, {{version, newer["version"].n()}, {language + "Data", newer["texts"].clone()}});
  }
  if (r.body["gameSettingsVersion"].n(0) < world.settings["version"].n())
    answer.SetField("newGameSettings", world.settings.clone());
  return answer;
}

// Removes reports that the player has deleted, so that they do not come back on another device.
void dropReports(const Account& account) {
  const auto battles = account.battles(), deleted = battles["deletedReports"];
  if (!deleted.IsArray()) return;
  for (const char* list : {"attackReports", "defenseReports", "arenaReports"})
    for (const auto& [none, urid] : deleted) removeElementWith(battles[list], "urid", urid.str(""));
}

// Whether the save file with which this run began lacks something that the server knows: another device has
// played since, or this one's last save was never written. `lastRuns` shows that. Save files without it are
// judged by their clock, which is less reliable: answers set it back, and it runs on while the client is
// offline.
bool isBehind(const Account& account, const XSONObject& told) {
  const auto last = account.info()["lastRuns"], known = told["lastRuns"];
  if (!last.exists() || !known.exists())
    return told["lastServerTime"].n(0) < account.info()["lastServerTime"].n();
  const auto run = last.keyAt(0);
  if (known[run].n(0) < last[run].n()) return true;
  // The save file does not know an order that was carried out: what its answer brings would be lost.
  const auto open = account.info()["openOrders"], keys = told["syncKeys"];
  return open.exists() && keys.exists() && std::ranges::any_of(open.keys(), [&](const auto& order) {
           return account.hasAnswered(order) && !keys.HasField(order);
         });
}

XSONObject heartbeat(Request& r) {
  auto& account = r.account();
  const auto data = r.body["playerData"];
  const bool isFirst = r.body.HasField("heartbeatInitSession");
  if (isFirst) {
    if (isBehind(account, data)) return success({{"needResync", true}});
    account.setPlayingRun(r.run());
    renewLetters(r.world, account);
  } else if (account.run() != r.run()) {
    r.session.run = r.run();  // so that the client's next commands are refused, too
    throw Refused("multiLogin");
  }
  r.session.run = account.run();
  const auto told = data.exists() ? data["lastRuns"] : data;
  const auto number = told.exists() ? told[account.run()].n(1) : 1;
  if (data.exists()) mergeReport(r.world, account, data);
  account.info().SetField("lastRuns", obj({{account.run(), number}}));
  account.forgetAnswers(r.world.now());
  // The tables have changed since the player's log-in. The client can load the whole tree again without a
  // loss, as its report has just been merged.
  if (isFirst && account.record["tables"].str("") != r.world.tablesHash)
    return success({{"needResync", true}});
  // The client sends a new heartbeat only after it has processed the last answer; an identical one is a
  // retry.
  const auto said = std::hash<std::string>()(r.body.ToString());
  const bool isNew = !isFirst && said != account.lastHeartbeat;
  account.lastHeartbeat = said;
  auto answer = news(r, isNew);
  dropReports(account);  // also those of attacks that `news` has just added
  return answer;
}

XSONObject confirm(Request& r) {
  const auto confirmed = r.body["confirmedMessages"];
  auto mailbox = r.account().mailbox();
  if (!confirmed.IsArray()) return success();
  for (int k = mailbox.Count() - 1; k >= 0; --k)
    for (const auto& [none, umid] : confirmed)
      if (mailbox[k]["umid"].str() == umid.str()) {
        mailbox.RemoveAt(k);
        break;
      }
  return success();
}

constexpr Command rows[] = {{"Heartbeat", "", heartbeat}, {"ConfirmMessage", "", confirm}};

}  // namespace

std::span<const Command> heartbeatCommands() { return rows; }

}  // namespace game::server
