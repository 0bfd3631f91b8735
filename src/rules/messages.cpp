#include "rules/messages.h"

#include <functional>
#include <vector>

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/elements.h"
#include "data/inventory_kinds.h"
#include "data/keep_last.h"
#include "data/unit_types.h"
#include "engine/log.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/hotfixes.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "rules/units.h"
#include "rules/vip.h"
#include "ui/badges.h"

namespace game {
namespace {

constexpr int64_t keysLast = dayMs;

struct Reward {
  std::string_view name, event;
  void (Resources::*pay)(int64_t);
};
constexpr Reward rewards[] = {
    {"money", "MsgRewardsMoney", &Resources::incMoney},
    {"material", "MsgRewardsMaterial", &Resources::incMaterial},
    {"civilizationRes", "MsgRewardsCivRes", &Resources::incCivilizationRes},
    {"timeSand", "MsgRewardsTimeSand", &Resources::incTimeSand},
    {"gem", "MsgRewardsGem", &Resources::incGem},
    {"chest", "MsgRewardsChest", &Resources::incChest},
};

// Counts may fall below zero here: what was spent elsewhere is spent.
void lower(XSONObject balance, int64_t by) { balance.SetNumber(balance.n() - by); }

}  // namespace

void Messages::receive(const BSONObject& messages) {
  auto confirmed = BSONObject::arr(), confirmedKeys = BSONObject::arr();
  i->d->db["playerInfo"].AddField("syncKeys", XSONObject::obj());
  auto stored = getAllMessages();
  bool anyNew = false;
  for (const auto& [unused, message] : messages) {
    engine::guarded("server message", [&, message = message] {
      const auto umid = message["umid"].str();
      if (message.HasField("hide")) {
        if (handleHidden(message, umid, confirmedKeys)) confirmed.Add(umid);
        return;
      }
      // A letter waits on the server for the player's other devices until he has done with it on one.
      const bool isDone = isKnown(umid);
      renew(umid);
      if (message["content"].str("").empty() || (isDone && !i->d->ramSynckeys.HasField(umid)))
        confirmed.Add(umid);
      else if (!isDone && !getMessageByUMID(umid).exists())
        stored.Add(message), anyNew = true;
    });
  }
  if (anyNew) {
    u->badges->newMsgReceieved = true;
    trimMessages();
  }
  if (confirmed.Count() == 0) return;
  auto confirmation = BSONObject::obj({{"confirmedMessages", confirmed}});
  if (confirmedKeys.Count() > 0) confirmation.SetField("confirmedSynckeys", confirmedKeys);
  i->r->queue("confirmMessage", confirmation);  // when it does not take it, the messages come again
}

// True when all that the message asks for is done and on the disk.
bool Messages::handleHidden(const BSONObject& message, const std::string& umid, BSONObject& confirmedKeys) {
  const auto syncKey = message["syncKey"].str("");
  const bool asks =
      message.HasField("rewards") || message.HasField("hotfix") || message.HasField("confirmedSynckeys");
  bool done = true;
  const auto once = [&](const std::string& key, auto&& work) {
    if (!isKnown(key)) {
      i->d->ramSynckeys.SetField(key, i->d->serverTime);  // before the work: it must never be done twice
      work();
    }
    done &= !i->d->ramSynckeys.HasField(key);
    renew(key);
  };
  if (!syncKey.empty()) once(syncKey, [&] { handleSyncData(message["reduceData"]); });
  if (asks) once(umid, [&] { follow(message); });
  if (done && !syncKey.empty()) confirmedKeys.Add(syncKey);
  return done;
}

void Messages::follow(const BSONObject& message) {
  if (const auto keys = message["confirmedSynckeys"]; keys.exists())
    for (const auto& [unused, key] : keys) i->d->db["playerInfo"]["syncKeys"].RemoveField(key.str(""));
  if (const auto given = message["rewards"]; given.exists()) pay(given);
  if (const auto fixes = message["hotfix"]; fixes.exists())
    for (const auto& [unused, fix] : fixes) i->hotfixes->hotfix(fix);
}

void Messages::pay(const XSONObject& goods) {
  for (const auto& [name, event, inc] : rewards) {
    if (!goods.HasField(name)) continue;
    const auto amount = goods[name].n(0);
    ((*i->resources).*inc)(amount);
    i->analysis->analysisEvent(event, "", "", amount);
  }
  if (goods.HasField("vipPoints")) i->vip->incVIPPoints(goods["vipPoints"].n());
}

XSONObject Messages::getAllMessages() const { return i->d->db["interact"]["messages"]; }

XSONObject Messages::getMessageByUMID(std::string_view umid) const {
  return elementWith(getAllMessages(), "umid", umid);
}

void Messages::claimRewards(std::string_view umid) {
  auto message = getMessageByUMID(umid);
  if (!message.exists() || message["rewardClaimed"].b(false)) return;
  const auto goods = message["rewards"];
  i->d->ramSynckeys.SetField(umid, i->d->serverTime);
  message.SetField("rewardClaimed", true);  // first, so that a fault below cannot pay it again
  engine::guarded("goods of a letter", [&] { pay(goods); });
  i->d->syncLocalDB();
  u->say("RewardsClaimed", Tone::good);
}

void Messages::deleteMessageByUMID(std::string_view umid) {
  if (!removeElementWith(getAllMessages(), "umid", umid)) return;
  i->d->ramSynckeys.SetField(umid, i->d->serverTime);
  i->d->syncLocalDB();
}

// All counts are looked up before the first one changes; one that is not there stays away alone.
void Messages::handleSyncData(const BSONObject& reduceData) {
  auto db = i->d->db;
  auto playerInfo = db["playerInfo"];
  std::vector<std::function<void()>> bookings;
  const auto take = [&](XSONObject balance, int64_t amount) {
    if (balance.exists()) bookings.push_back([=] { lower(balance, amount); });
  };
  const auto part = [&](std::string_view name) {
    const auto list = reduceData[name];
    return list.exists() ? list : BSONObject::obj();
  };

  for (const auto& [name, amount] : part("resource"))
    if (playerInfo[name].exists()) take(playerInfo[name]["curPoints"], amount.n(0));
  if (const auto honor = reduceData["honor"].n(0))
    bookings.push_back([=, this] { i->resources->incHonor(-honor); });
  if (const auto sand = reduceData["tsCost"].n(0))
    bookings.push_back([=, this] { i->resources->incTimeSand(-sand); });
  take(playerInfo["gem"], reduceData["gem"].n(0) + reduceData["usedGem"].n(0));
  for (const auto& [name, amount] : part("rtsItems")) {
    const auto cooldown = name.find("CD");
    auto item = playerInfo["rts"]["items"][name.substr(0, cooldown)];
    if (!item.exists()) continue;
    if (cooldown == name.npos)
      take(item["own"], amount.n(0));
    else
      bookings.push_back([item, until = amount.n(0)]() mutable { item.SetField("cd", until); });
  }
  if (const auto stamina = reduceData["usedStamina"].n(0)) {
    take(playerInfo["pvpData"]["currentStamina"], stamina);
    take(playerInfo["pvpData"]["usedStamina"], -stamina);
  }
  for (const auto& kind : inventoryKinds)
    for (const auto& [id, amount] : part(kind.name))
      if (db[kind.section][id].exists()) take(db[kind.section][id][kind.count], amount.n(0));
  for (const auto& [type, units] : part("units"))
    if (unitTypeNamed(type)) take(db["units"][type]["own"], units["own"].n(0));

  for (const auto& book : bookings) book();
  if (reduceData.HasField("units")) {
    i->units->updateCurrentPopulation();
    i->sync->setUnits();
  }
  i->d->syncLocalDB();
}

void Messages::spend(const BSONObject& reduceData) {
  const auto key = engine::guid();
  i->d->ramSynckeys.SetField(key, i->d->serverTime);
  i->r->uploadSyncData(key, reduceData);
}

bool Messages::isKnown(const std::string& key) const {
  return i->d->ramSynckeys.HasField(key) || i->d->db["playerInfo"]["syncKeys"].HasField(key);
}

// A key is forgotten a day after its message came for the last time.
void Messages::renew(const std::string& key) {
  auto saved = i->d->db["playerInfo"]["syncKeys"];
  if (saved.HasField(key)) saved.SetField(key, i->d->serverTime);
}

void Messages::trimSyncKeys() {
  auto keys = i->d->db["playerInfo"]["syncKeys"];
  if (!keys.exists()) return;
  for (const auto& key : keys.keys())
    if (keys[key].n() <= i->d->serverTime - keysLast) keys.RemoveField(key);
}

void Messages::trimMessages() {
  auto messages = getAllMessages();
  std::vector<std::string> before;
  for (const auto& [unused, message] : messages) before.push_back(message["umid"].str(""));
  const auto isOver = [&](const XSONObject& message) {
    const auto age = i->d->serverTime - message["timeStamp"].n(i->d->serverTime);
    if (age > 48 * hourMs) return true;
    if (!message.HasField("rewardClaimed")) return false;
    if (message["rewardClaimed"].b()) return age > hourMs;
    return message["msgType"].str("") == "BroCityRewards" && age > 12 * hourMs;
  };
  for (int k = messages.Count() - 1; k >= 0; --k)
    if (isOver(messages[k])) messages.RemoveAt(k);
  const auto most = i->d->db["gameSettings"]["messageTrim"].n();
  keepLast(messages, most);

  for (const auto& umid : before)
    if (!getMessageByUMID(umid).exists()) i->d->ramSynckeys.SetField(umid, i->d->serverTime);
}

}  // namespace game
