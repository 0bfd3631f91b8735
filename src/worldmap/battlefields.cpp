#include "worldmap/battlefields.h"

#include "data/database.h"
#include "data/typed_text.h"
#include "net/remote_database_x.h"
#include "rules/sync.h"
#include "ui/toasts.h"
#include "ui/view.h"
#include "ui/wait.h"
#include "worldmap/map_texts.h"

namespace game {

Battlefields::Battlefields() {
  auto& answers = i->r->answers;
  answers.onSuccess("initRTSDataCallback", this, &Battlefields::initRTSDataCallback);
  answers.onSuccess("joinRTSArenaCallback", this, &Battlefields::joinRTSArenaCallback);
  answers.onSuccess("getRTSArenaStandardDataCallback", this, &Battlefields::getRTSArenaStandardDataCallback);
  answers.onSuccess("rtsRematchArenaCallback", this, &Battlefields::rtsRematchArenaCallback);
  answers.onSuccess("rtsGetRankCallback", this, &Battlefields::rtsGetRankCallback);
  answers.onSuccess("rtsRandomWeaponCallback", this, &Battlefields::rtsRandomWeaponCallback);
  i->r->provide("activeUAID", [this] { return activeUAID_; });
}

void Battlefields::getRTSInitData() {
  if (!hasList()) askForList();
}

void Battlefields::askForList() {
  if (!i->r->isAwaited("initRTSData")) i->r->queue("initRTSData", {}, quietly);
}

void Battlefields::initRTSDataCallback(BSONObject answer) {
  joined_ = answer["playerArenas"].clone();
  opening_ = answer["availableArenas"]["countdownArenas"].clone();
  list_ = answer["availableArenas"]["arenaList"].clone();
}

XSONObject Battlefields::listed(std::string_view uaid) const {
  if (hasList())
    for (const auto& [unused, battlefield] : list_)
      if (battlefield["uaid"].str() == uaid) return battlefield;
  return {};
}

// The founder of a battlefield for friends sets its price. Honour is only a condition there, and isn't spent.
Entries Battlefields::feeOf(const XSONObject& room) {
  return {{"battles.gloryMedals", 0},
          {"playerInfo.money.curPoints", -room["money"].n()},
          {"playerInfo.material.curPoints", -room["material"].n()},
          {"playerInfo.civilizationRes.curPoints", -room["civilizationRes"].n()}};
}

Entries Battlefields::entryCost(const XSONObject& battlefield) const {
  if (battlefield.HasField("founder")) return feeOf(battlefield);
  const auto control = i->d->db["gameSettings"]["RTSControl"];
  const auto kind = battlefield["arenaType"].str(),
             level = "barrack" + std::to_string(i->d->db["buildings"]["barrackLv"].n());
  const auto price = [&](const char* needs, const char* what) {
    return control[kind + needs].b(false) ? control[level + what].n() : 0;
  };
  const auto goods = price("NeedResource", "Req");
  return {{"battles.gloryMedals", -price("NeedHonor", "Honor")},
          {"playerInfo.money.curPoints", -goods},
          {"playerInfo.material.curPoints", -goods},
          {"playerInfo.civilizationRes.curPoints", -(goods / 10)}};
}

// Shows the wait screen until the server answers. A refusal closes the dialog with the price; the lobby and
// the form for a new battlefield stay open.
bool Battlefields::pay(std::string_view command, const BSONObject& parameter, const Entries& price) {
  if (!i->ledger->order({.command = command,
                         .parameter = parameter,
                         .entries = price,
                         .refusedText = "RoomRefused",
                         .refused = [this] { u->close("rtsJoinConfirmUI"); }}))
    return false;
  u->wait->until(command);
  return true;
}

// The end of a war may have moved the player there since the list was shown: then there is nothing to pay.
bool Battlefields::join(const XSONObject& battlefield, std::string_view word) {
  if (const auto uaid = battlefield["uaid"].str(); isJoined(uaid)) {
    enter(uaid);
    return true;
  }
  auto parameter = BSONObject::obj({{"uaid", battlefield["uaid"].str()}});
  if (!word.empty()) parameter.SetField("roomWord", word);
  return pay("joinRTSArena", parameter, entryCost(battlefield));
}

bool Battlefields::found(const BSONObject& wishes) { return pay("createRTSArena", wishes, feeOf(wishes)); }

Entries Battlefields::rematchCost(bool useGem) const {
  auto cost = entryCost(active()["ctl"]);
  const auto gems = i->d->db["gameSettings"]["RTSControl"]["arenaRematchGem"].n();
  cost.emplace_back("playerInfo.gem", useGem ? -gems : 0);
  return cost;
}

bool Battlefields::rematch(bool useGem) {
  return pay("rtsRematchArena",
             BSONObject::obj({{"useGem", useGem}, {"currentUAID", activeUAID_}, {"searchUUID", ""}}),
             rematchCost(useGem));
}

// The server has sent the army of the old battlefield home. The new one isn't opened yet: the player enters
// it from the list. The map may still show the old one.
void Battlefields::rtsRematchArenaCallback(BSONObject answer) {
  store(answer);
  joined_.SetField(answer["activeArenaData"]["ctl"]["uaid"].str(), 1);
  joined_.RemoveField(answer["oldUAID"].str());
  u->say("NewArenaJoined", Tone::good);
  if (u->view->isMap()) u->view->leave();
}

// The map opens if the player waits for it. After a restart of the game, nobody waits for an order of the run
// before: the player stays in the city.
void Battlefields::joinRTSArenaCallback(BSONObject answer) {
  const auto uaid = answer["activeArenaData"]["ctl"]["uaid"].str();
  joined_.SetField(uaid, 1);
  store(answer);
  if (u->wait->isFor(i->ledger->answered()["command"].str(""))) open(uaid);
  i->sync->heartbeat();  // the last heartbeat may have reported the honour from before the payment
}

// Data loaded while the player was in another brotherhood lacks the current one's section.
bool Battlefields::isCurrent(const std::string& uaid) const {
  const auto held = held_.find(uaid);
  return held != held_.end() && held->second.ubid == i->r->value("ubid").str();
}

void Battlefields::enter(const std::string& uaid) {
  if (isCurrent(uaid)) return open(uaid);
  entering_ = uaid;
  u->wait->send("getRTSArenaStandardData", BSONObject::obj({{"uaid", uaid}}));
}

void Battlefields::reloadIfBrotherhoodChanged() {
  if (!isCurrent(activeUAID_)) renew();
}

// If the player has moved to another battlefield by the time the server refuses, its map stays open.
void Battlefields::renew() {
  if (i->r->isAwaited("getRTSArenaStandardData")) return;
  i->r->queue("getRTSArenaStandardData", BSONObject::obj({{"uaid", activeUAID_}}),
              [this, uaid = activeUAID_](const BSONObject&) {
                if (uaid == activeUAID_) u->view->leave();
              });
}

void Battlefields::getRTSArenaStandardDataCallback(BSONObject answer) {
  store(answer);
  // The answer may be the one to `renew`. Then nobody waits for it, or the player has chosen another
  // battlefield meanwhile, which is requested now.
  if (u->wait->isFor("getRTSArenaStandardData")) enter(entering_);
}

// The notifications collected so far are kept.
void Battlefields::store(const BSONObject& answer) {
  auto tree = answer["activeArenaData"].clone();
  auto& held = held_[tree["ctl"]["uaid"].str()];
  tree.SetField("notificationArray", held.tree.exists() ? held.tree["notificationArray"] : XSONObject::arr());
  held = {tree, i->r->value("ubid").str()};
}

void Battlefields::open(const std::string& uaid) {
  activeUAID_ = uaid;
  std::erase_if(held_, [&](const auto& held) { return held.first != uaid && !isJoined(held.first); });
  chosen.place.clear();
  u->view->enter();
}

XSONObject Battlefields::active() const {
  const auto held = held_.find(activeUAID_);
  return held == held_.end() ? XSONObject() : held->second.tree;
}

XSONObject Battlefields::broSection(std::string_view key) const {
  const auto brotherhood = active()["brotherhood"];
  return brotherhood.exists() ? brotherhood["cities"][key] : XSONObject();
}

XSONObject Battlefields::land(std::string_view key) const {
  return i->d->db["gameSettings"]["RTSLocations"][key];
}

Battlefields::Holder Battlefields::holderOf(const XSONObject& place) const {
  const auto owner = place["ownerInfo"];
  const auto uuid = owner.exists() ? owner["uuid"].str("") : "";
  if (uuid.empty()) return Holder::nobody;
  if (uuid == i->d->uuid) return Holder::player;
  const auto ubid = i->r->value("ubid").str();
  return !ubid.empty() && owner["ubid"].str("") == ubid ? Holder::fellow : Holder::other;
}

bool Battlefields::isOurs(std::string_view key) const {
  const auto holder = holderOf(place(key));
  return holder == Holder::player || holder == Holder::fellow;
}

void Battlefields::askForRanks() { i->r->queue("rtsGetRank", {}, quietly); }

void Battlefields::rtsGetRankCallback(BSONObject answer) {
  ranks_.SetField(answer["uaid"].str(), answer["rankData"].clone());
}

void Battlefields::getRandomWeapon(const std::string& place) {
  u->wait->send("rtsRandomWeapon",
                BSONObject::obj({{"uaid", activeUAID_}, {"uuid", i->d->uuid}, {"cityKey", place}}),
                i->r->answers.tellWhy("NoWeaponHere"));
}

// The weapon itself comes with the next heartbeat.
void Battlefields::rtsRandomWeaponCallback(BSONObject answer) {
  if (const auto held = held_.find(answer["uaid"].str()); held != held_.end())
    held->second.tree["player"]["cities"][answer["cityKey"].str()].SetField(
        "weaponAvailableUntil", answer["weaponAvailableUntil"].n());
  if (const auto weapon = answer["weapon"].str(""); !weapon.empty())
    u->toasts->pushFast(text("RewardClaimMsg", {getLightGreenText(getMapItemTitle(weapon) + " +1")}));
  i->sync->heartbeat();
}

}  // namespace game
