#include "worldmap/battlefields.h"

#include "data/database.h"
#include "net/remote_database_x.h"
#include "ui/view.h"
#include "ui/wait.h"

namespace game {
namespace {

// The player did not ask for it; the next time will do.
void quietly(const BSONObject&) {}

}  // namespace

Battlefields::Battlefields() {
  auto& answers = i->r->answers;
  answers.onSuccess("initRTSDataCallback", this, &Battlefields::initRTSDataCallback);
  answers.onSuccess("getRTSArenaStandardDataCallback", this, &Battlefields::getRTSArenaStandardDataCallback);
  answers.onSuccess("rtsGetThroneDataCallback", this, &Battlefields::rtsGetThroneDataCallback);
  answers.onSuccess("rtsGetRankCallback", this, &Battlefields::rtsGetRankCallback);
  i->r->provide("activeUAID", [this] { return activeUAID_; });
}

void Battlefields::getRTSInitData() {
  if (!hasList() && !i->r->isAwaited("initRTSData")) i->r->queue("initRTSData");
}

void Battlefields::initRTSDataCallback(BSONObject answer) {
  joined_ = answer["playerArenas"].clone();
  opening_ = answer["availableArenas"]["countdownArenas"].clone();
  list_ = answer["availableArenas"]["arenaList"].clone();
}

// One that was fetched for another brotherhood lacks the section of the present one.
void Battlefields::enter(const std::string& uaid) {
  const auto held = held_.find(uaid);
  if (held != held_.end() && held->second.ubid == i->r->value("ubid").str()) return open(uaid);
  u->wait->send("getRTSArenaStandardData", BSONObject::obj({{"uaid", uaid}}));
}

void Battlefields::getRTSArenaStandardDataCallback(BSONObject answer) {
  store(answer);
  open(answer["activeArenaData"]["ctl"]["uaid"].str());
}

void Battlefields::store(const BSONObject& answer) {
  auto tree = answer["activeArenaData"].clone();
  tree.SetField("notificationArray", XSONObject::arr());
  held_[tree["ctl"]["uaid"].str()] = {tree, i->r->value("ubid").str()};
}

void Battlefields::open(const std::string& uaid) {
  activeUAID_ = uaid;
  chosen.place.clear();
  u->view->enter();
}

XSONObject Battlefields::active() const {
  const auto held = held_.find(activeUAID_);
  return held == held_.end() ? XSONObject() : held->second.tree;
}

XSONObject Battlefields::fellows(std::string_view key) const {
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

std::string Battlefields::getThroneKey(const XSONObject& battlefield) const {
  const auto type = battlefield["ctl"]["arenaType"].str();
  return type == "World" ? type : type == "Nation" ? battlefield["ctl"]["nationAB"].str() : "";
}

void Battlefields::askForThrone(const std::string& key) {
  if (!key.empty() && !thrones_.HasField(key))
    i->r->queue("rtsGetThroneData", BSONObject::obj({{"throneKey", key}, {"uaid", activeUAID_}}), quietly);
}

void Battlefields::askForRanks() { i->r->queue("rtsGetRank", {}, quietly); }

void Battlefields::rtsGetThroneDataCallback(BSONObject answer) {
  thrones_.SetField(answer["throne"]["throneKey"].str(), answer["throne"].clone());
}

void Battlefields::rtsGetRankCallback(BSONObject answer) {
  ranks_.SetField(answer["uaid"].str(), answer["rankData"].clone());
}

}  // namespace game
