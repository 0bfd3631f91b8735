#include "server/commands.h"

namespace game::server {
namespace {

// Whole sections that the client sends as they are, and those of which it sends the changed entries.
const Names replaced = {"buildings", "units",    "intel", "strategies",
                        "buff",      "missions", "bet",   "civilizations"};
const Names merged = {"scrolls", "compoundScrolls", "items", "tasks", "interact"};
// Members of `playerData` that stand elsewhere in the tree.
const Names ofBattles = {"matchBattling", "matchBattlingTime", "matchBattlingUntil",
                         "battleCount",   "aiNextAvaiable",    "aiBattleCount"};
struct Moved {
  std::string_view from, to;
};
constexpr Moved ofScrolls[] = {{"scrollUpgrading", "upgrading"},
                               {"scrollFallbackScrollLv", "fallbackScrollLv"},
                               {"scrollHarvestTime", "harvestTime"},
                               {"scrollHarvestScrollType", "harvestScrollType"},
                               {"scrollHarvestScrollID", "harvestScrollID"},
                               {"scrollHarvestScrollLv", "harvestScrollLv"}};
// Said by the client about itself, or owned by the server.
const Names passedOver = {"platform",      "activeGoogleInternalID",
                          "clientVersion", "worldWarVersion",
                          "localUBID",     "uuid",
                          "username",      "password",
                          "permKey",       "memKey",
                          "isAuto",        "nation",
                          "createTime",    "serverTime",
                          "location",      "thronePositions"};

bool isOneOf(const Names& names, std::string_view name) {
  return std::find(names.begin(), names.end(), name) != names.end();
}

// A member never changes its kind, whatever a client sends.
void take(XSONObject into, const std::string& name, const XSONObject& value) {
  const auto old = into[name];
  if (!old.exists() || old.type() == value.type()) into.SetField(name, value.clone());
}

void takeEntries(XSONObject into, const XSONObject& entries) {
  if (!entries.IsObject()) return;
  for (const auto& [name, value] : entries) take(into, name, value);
}

void takeOne(const Account& account, const std::string& name, const XSONObject& value) {
  const auto player = account.player(), info = account.info();
  if (isOneOf(replaced, name)) return take(player, name, value);
  if (isOneOf(merged, name)) return takeEntries(player[name], value);
  if (isOneOf(ofBattles, name)) return take(player["battles"], name, value);
  for (const auto& scroll : ofScrolls)
    if (scroll.from == name) return take(player["scrolls"], std::string(scroll.to), value);
  if (name == "playerItems") return take(info, "items", value);
  if (name == "rtsItems") return take(info["rts"], "items", value);
  if (name == "rtsItem") return takeEntries(info["rts"]["items"], value);
  if (name == "resetMilitaryReduce") return info.GetField("militaryReduce").SetNumber(0);
  const bool ofLanguage = name.size() == 9 && name.ends_with("Version");
  if (name.starts_with("with") || ofLanguage || isOneOf(passedOver, name)) return;
  take(info, name, value);
}

void takeOver(World& world, const Account& account, const XSONObject& playerData) {
  for (const auto& [name, value] : playerData) takeOne(account, name, value);
  // What the server has booked and the client has not confirmed yet stays known, also for another device.
  for (const auto& [none, message] : account.mailbox())
    if (message["syncKey"].exists())
      account.info()["syncKeys"].AddField(message["syncKey"].str(), world.now());
  world.accounts.changed(account);
}

// Battles that others fought against the player; his game has them from now on.
XSONObject newBattles(const Account& account) {
  auto record = account.record;
  const auto battles = record["newBattles"];
  if (!battles.exists()) return arr();
  record.RemoveField("newBattles");
  record.RemoveField("robbed");
  return battles;
}

XSONObject news(const Request& r) {
  const auto& account = r.account();
  const auto mailbox = account.mailbox();
  auto update = obj({{"serverTime", r.world.now()},
                     {"battles", account.battles().clone()},
                     {"newBattles", newBattles(account)},
                     {"newFriendRequest", false},
                     {"newFriendGift", false},
                     {"newMsg", mailbox.Count() > 0}});
  if (mailbox.Count() > 0) update.SetField("messages", mailbox.clone());
  auto answer = success({{"playerUpdate", update}});
  if (r.body["gameSettingsVersion"].n(0) < r.world.settings["version"].n())
    answer.SetField("newGameSettings", r.world.settings.clone());
  return answer;
}

XSONObject heartbeat(Request& r) {
  auto& account = r.account();
  const auto data = r.body["playerData"];
  if (r.body.HasField("heartbeatInitSession")) {
    // The first of a run. A device whose last word is older than the account's has missed what another one
    // did.
    if (data["lastServerTime"].n() < account.info()["lastServerTime"].n())
      return success({{"needResync", true}});
    account.session = r.session.id;
  } else if (account.session != r.session.id) {
    throw Refused("multiLogin");
  }
  if (data.exists()) takeOver(r.world, account, data);
  return news(r);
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
  r.world.accounts.changed(r.account());
  return success();
}

constexpr Command rows[] = {{"Heartbeat", "", heartbeat}, {"ConfirmMessage", "", confirm}};

}  // namespace

std::span<const Command> heartbeatCommands() { return rows; }

}  // namespace game::server
