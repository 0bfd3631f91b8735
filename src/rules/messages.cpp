#include "rules/messages.h"

#include <algorithm>
#include <vector>

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/elements.h"
#include "data/keep_last.h"
#include "engine/log.h"
#include "net/remote_database_x.h"
#include "rules/hotfixes.h"
#include "rules/ledger.h"
#include "rules/resources.h"
#include "rules/vip.h"
#include "ui/badges.h"

namespace game {
namespace {

constexpr int64_t keyLifetime = dayMs;

struct Reward {
  std::string_view name, event;
};
constexpr Reward rewards[] = {{"money", "MsgRewardsMoney"},
                              {"material", "MsgRewardsMaterial"},
                              {"civilizationRes", "MsgRewardsCivRes"},
                              {"timeSand", "MsgRewardsTimeSand"},
                              {"gem", "MsgRewardsGem"},
                              {"chest", "MsgRewardsChest"}};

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
      // A letter stays on the server, for the player's other devices, until it was claimed or removed on one:
      // deleted by the player, or by `trimMessages`.
      const bool isDone = isKnown(umid);
      if (message["content"].str("").empty() || (isDone && !i->d->ramSynckeys.HasField(umid)))
        confirmed.Add(umid);
      else if (auto own = getMessageByUMID(umid); !own.exists() && !isDone)
        stored.Add(message), anyNew = true;
      else if (!isDone && own["timeStamp"].n(0) < message["timeStamp"].n(0))
        own.SetField("timeStamp", message["timeStamp"]), anyNew = true;  // dated anew: it may be unseen
    });
  }
  if (anyNew) {
    u->badges->newMsgReceieved = true;
    trimMessages();
  }
  if (confirmed.Count() == 0) return;
  auto confirmation = BSONObject::obj({{"confirmedMessages", confirmed}});
  if (confirmedKeys.Count() > 0) confirmation.SetField("confirmedSynckeys", confirmedKeys);
  i->r->queue("confirmMessage", confirmation);  // if the queue refuses it, the messages come again
}

// True when everything that the message asks for is done and saved.
bool Messages::handleHidden(const BSONObject& message, const std::string& umid, BSONObject& confirmedKeys) {
  const auto syncKey = message["syncKey"].str("");
  const bool asks =
      message.HasField("rewards") || message.HasField("hotfix") || message.HasField("confirmedSynckeys");
  bool done = true;
  const auto once = [&](const std::string& key, auto&& work) {
    if (addKey(key)) work();
    done &= !i->d->ramSynckeys.HasField(key);
  };
  if (!syncKey.empty()) once(syncKey, [&] { i->ledger->take(message["reduceData"]); });
  if (asks) once(umid, [&] { follow(message); });
  if (done && !syncKey.empty()) confirmedKeys.Add(syncKey);
  return done;
}

void Messages::follow(const BSONObject& message) {
  if (const auto keys = message["confirmedSynckeys"]; keys.exists())
    for (const auto& [unused, key] : keys) i->d->db["playerInfo"]["syncKeys"].RemoveField(key.str(""));
  if (const auto given = message["rewards"]; given.exists()) pay(given, &Resources::inc);
  if (const auto fixes = message["hotfix"]; fixes.exists())
    for (const auto& [unused, fix] : fixes) i->hotfixes->hotfix(fix);
}

void Messages::pay(const XSONObject& goods, Giving give) {
  for (const auto& [name, event] : rewards) {
    if (!goods.HasField(name)) continue;
    const auto amount = goods[name].n(0);
    (*i->resources.*give)(name, amount);
    i->analysis->analysisEvent(event, "", "", amount);
  }
  if (goods.HasField("vipPoints")) i->vip->incVIPPoints(goods["vipPoints"].n());
}

XSONObject Messages::getAllMessages() const { return i->d->db["interact"]["messages"]; }

XSONObject Messages::getMessageByUMID(std::string_view umid) const {
  return elementWith(getAllMessages(), "umid", umid);
}

bool Messages::hasRoomFor(std::string_view umid) const {
  const auto letter = getMessageByUMID(umid);
  const auto goods = letter.exists() ? letter["rewards"] : letter;
  return !goods.exists() || std::ranges::all_of(rewards, [&](const Reward& reward) {
    return i->resources->hasRoomFor(reward.name, goods[reward.name].n(0));
  });
}

int64_t Messages::timeLeft(const XSONObject& message) const {
  const auto age = i->d->serverTime - message["timeStamp"].n(i->d->serverTime);
  const bool hasGoods = message.HasField("rewardClaimed");
  if (hasGoods && message["rewardClaimed"].b()) return hourMs - age;
  return (hasGoods && message["msgType"].str("") == "BroCityRewards" ? 12 : 48) * hourMs - age;
}

void Messages::claimRewards(std::string_view umid) {
  auto message = getMessageByUMID(umid);
  if (!message.exists() || message["rewardClaimed"].b(false)) return;
  const auto goods = message["rewards"];
  i->d->ramSynckeys.SetField(umid, i->d->serverTime);
  message.SetField("rewardClaimed", true);  // first, so that a fault below cannot pay it again
  engine::guarded("goods of a letter", [&] { pay(goods, &Resources::award); });
  i->d->syncLocalDB();
  u->say("RewardsClaimed", Tone::good);
}

void Messages::deleteMessageByUMID(std::string_view umid) {
  if (!removeElementWith(getAllMessages(), "umid", umid)) return;
  i->d->ramSynckeys.SetField(umid, i->d->serverTime);
  i->d->syncLocalDB();
}

void Messages::write(const XSONObject& letter) {
  getAllMessages().Add(letter);
  i->d->syncLocalDB();
  u->badges->newMsgReceieved = true;
}

// Also renews the key: one that comes again is kept for another day.
bool Messages::isKnown(const std::string& key) {
  auto saved = i->d->db["playerInfo"]["syncKeys"];
  if (saved.HasField(key)) saved.SetField(key, i->d->serverTime);
  return saved.HasField(key) || i->d->ramSynckeys.HasField(key);
}

// The key is stored before the message is applied, as that must never happen twice.
bool Messages::addKey(const std::string& key) {
  if (isKnown(key)) return false;
  i->d->ramSynckeys.SetField(key, i->d->serverTime);
  return true;
}

void Messages::trimSyncKeys() {
  auto keys = i->d->db["playerInfo"]["syncKeys"];
  if (!keys.exists()) return;
  for (const auto& key : keys.keys())
    if (keys[key].n() <= i->d->serverTime - keyLifetime) keys.RemoveField(key);
}

void Messages::trimMessages() {
  auto messages = getAllMessages();
  std::vector<std::string> before;
  for (const auto& [unused, message] : messages) before.push_back(message["umid"].str(""));
  for (int k = messages.Count() - 1; k >= 0; --k)
    if (timeLeft(messages[k]) < 0) messages.RemoveAt(k);
  // Letters with unclaimed goods are never removed to make room for others.
  keepLast(messages, i->d->db["gameSettings"]["messageTrim"].n(), [](const XSONObject& message) {
    const auto goods = message["rewards"];
    return !goods.exists() || goods.Count() == 0 || message["rewardClaimed"].b(false);
  });

  for (const auto& umid : before)
    if (!getMessageByUMID(umid).exists()) i->d->ramSynckeys.SetField(umid, i->d->serverTime);
}

}  // namespace game
