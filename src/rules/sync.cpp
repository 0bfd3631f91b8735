#include "rules/sync.h"

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/lng_manager.h"
#include "data/member_at.h"
#include "data/numbers.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "net/heartbeat_table.h"
#include "net/remote_database_x.h"
#include "rules/brotherhood.h"
#include "rules/production.h"
#include "rules/server_clock.h"
#include "rules/spies.h"
#include "rules/units.h"

namespace game {

Sync::Sync() {
  beginChanges();
  i->r->heartbeatOver = [this] { ended(); };
  const auto answer = [this](BSONObject answer) {
    ended();
    bool taken = false;
    engine::guarded("heartbeat", [&] { taken = take && take(answer); });
    auto info = i->d->db["playerInfo"];
    constexpr double behindRefusal = 5;
    retryDelay_ = taken ? 0 : behindRefusal;
    if (taken) {
      answered_ = true;
      const auto runs = info["lastRuns"];
      info.SetField("lastRuns", BSONObject::obj({{i->r->run, runs.exists() ? runs[i->r->run].n(1) : 1}}));
    } else {  // the server may not have taken the changes: send all again
      info.SetField("nextFullHearbeat", 0);
    }
  };
  i->r->answers.on("heartbeatCallback", answer);
  i->r->answers.on("heartbeatInitCallback", answer);
}

void Sync::beginChanges() {
  playerData_ = BSONObject::obj();
  for (auto flag : heartbeatFlags) playerData_.SetField(flag, false);
  brotherhoodData_ = BSONObject::obj();
  marked_.clear();
  changedForFights_ = false;
}

const HeartbeatRow& Sync::mark(std::string_view member) {
  const auto* row = findHeartbeatRow(member);
  if (!row) throw std::invalid_argument("no heartbeat carries " + std::string(member));
  if (!row->flag.empty()) playerData_.SetField(row->flag, true);
  if (row->when == HeartbeatRow::When::marked) marked_.insert(row->member);
  changed_ = true;
  changedForFights_ |= row->isForFights;
  return *row;
}

void Sync::markEntry(std::string_view member, std::string_view id) {
  const auto& row = mark(member);
  const auto list = memberIfThere(i->d->db, row.path), entry = list.exists() ? list[id] : list;
  if (!entry.exists()) return;
  playerData_.AddField(member, BSONObject::obj());
  playerData_[member].SetField(id, entry.clone());
}

// An old save may lack this member.
void Sync::copy(const HeartbeatRow& row) {
  engine::guarded(row.member, [&] {
    const auto part = memberIfThere(i->d->db, row.path);
    if (part.exists()) playerData_.SetField(row.member, part.clone());
  });
}

void Sync::setKingData() {
  for (auto member : {"king", "aurelRewarded", "reviewRewarded"}) mark(member);
}

void Sync::setKingshipBuff() {
  for (auto member : {"policyBuff", "equipmentBuff"}) mark(member);
}

void Sync::setUnits() {
  i->d->db["playerInfo"].SetField("militaryReduce", 0);
  playerData_.SetField("resetMilitaryReduce", 0);
  mark("units");
}

void Sync::setInteract() {
  for (auto name : sentInteractEntries) markEntry("interact", name);
}

void Sync::setPath(std::string_view path) {
  changed_ = true;
  const auto* row = findHeartbeatRowAt(path);
  if (!row) return;
  if (row->member == "units") return setUnits();
  if (row->when == HeartbeatRow::When::marked) mark(row->member);
  if (row->when != HeartbeatRow::When::entries) return;
  const auto entry = path.substr(row->path.size() + 1);
  markEntry(row->member, entry.substr(0, entry.find('.')));
}

void Sync::fullHeartbeat() {
  setUnits();
  setInteract();
  for (const auto& row : heartbeatTable())
    if (row.when == HeartbeatRow::When::marked) mark(row.member);
  for (auto member : {"scrolls", "compoundScrolls", "items", "tasks"}) copy(mark(member));
}

void Sync::setBrotherhoodUnits() {
  setBrotherhood("withUnits", "units", i->d->db["brotherhood"]["units"].clone());
}
void Sync::setBrotherhoodStrategy() {
  setBrotherhood("withStrategy", "strategy", i->d->db["brotherhood"]["strategy"].clone());
}
void Sync::setBrotherhoodBuff() {
  setBrotherhood("withBuff", "buff", i->d->db["brotherhood"]["buff"].clone());
}
void Sync::setBrotherhoodScroll(int id, int lv, int count) {
  countBrotherhood("withScroll", "scrolls", "scroll", id, "lv" + std::to_string(lv) + "Count", count);
}
void Sync::setBrotherhoodCompoundScroll(int id, int lv, int count) {
  countBrotherhood("withCompoundScroll", "compoundScrolls", "compoundScroll", id,
                   "lv" + std::to_string(lv) + "Count", count);
}
void Sync::setBrotherhoodItem(int id, int count) {
  countBrotherhood("withItem", "items", "item", id, "count", count);
}

void Sync::setBrotherhood(std::string_view flag, std::string_view member, BSONObject value) {
  brotherhoodData_.SetField(flag, true);
  brotherhoodData_.SetField(member, std::move(value));
}

void Sync::countBrotherhood(std::string_view flag, std::string_view member, std::string_view prefix, int id,
                            const std::string& number, int count) {
  brotherhoodData_.AddField(member, BSONObject::obj());
  auto entries = brotherhoodData_[member];
  const auto entry = std::string(prefix) + std::to_string(id);
  entries.AddField(entry, BSONObject::obj());
  entries[entry].SetField(number, entries[entry][number].n(0) + count);
  brotherhoodData_.SetField(flag, true);
}

void Sync::setPlayerInfo() {
  auto db = i->d->db;
  for (auto counter : {"aiNextAvaiable", "aiBattleCount"}) db["battles"].AddField(counter, 0);

  for (const auto& row : heartbeatTable())
    if (row.when == HeartbeatRow::When::always || marked_.contains(row.member)) copy(row);
  playerData_.SetField("localUBID", db["interact"]["ubid"].str(""));
  // The balances already include what the latest messages have changed, so the keys of these messages are
  // sent along, even if they are not saved yet.
  playerData_.AddField("syncKeys", BSONObject::obj());
  for (const auto& [key, time] : i->d->ramSynckeys) playerData_["syncKeys"].SetField(key, time.n());
  // The balances also include the prices of open orders, whose keys may be too old to be stored.
  if (const auto orders = db["playerInfo"]["openOrders"]; orders.exists())
    for (const auto& key : orders.keys()) playerData_["syncKeys"].AddField(key, i->d->serverTime);

  if (marked_.contains("buildings"))  // a march of spies may have ended
    engine::guarded("reports of spies", [&] { playerData_.SetField("spyReports", i->spies->reports()); });

  playerData_.SetField("platform", "Android");
  playerData_.SetField("activeGoogleInternalID", i->r->settings.activeGoogleInternalID);
  playerData_.SetField("clientVersion", i->r->settings.clientVersion);
  engine::guarded("military power",
                  [&] { playerData_.SetField("militaryPower", i->units->calcMilitaryPower()); });
  playerData_.SetField("clientMilitaryPower", true);
  const auto worldWar = memberIfThere(db, "gameSettings.worldWarSettings.worldWarVersion");
  playerData_.SetField("worldWarVersion", worldWar.IsNumber() ? worldWar.n() : 0);

  // The server sends newer texts for the languages that are named here.
  const auto& language = i->lng->lngName();
  const auto versions = db["playerInfo"]["lngVersions"];
  const auto tell = [&](const std::string& code) {
    const auto name = code + "Version";
    if (versions.exists() && versions[name].exists())
      playerData_.SetField(name, i->lng->isDamaged(code) ? 0 : versions[name].n());
  };
  tell(i->r->value("clientLng").str());
  tell(language);
  if (language != "CN" && language != "TW") tell("EN");  // used for texts that the language lacks
}

BSONObject Sync::brotherhoodSender() const {
  const auto ubid = i->d->db["interact"]["ubid"].str("");
  if (ubid.empty()) return BSONObject::obj();
  auto data = BSONObject::obj({{"serviceClass", "ServiceBrotherhoodHeartbeat"},
                               {"username", i->d->username},
                               {"password", i->d->password},
                               {"mode", "get"},
                               {"ubid", ubid}});
  if (!i->brotherhood->isPresident()) return data;
  data.SetField("mode", "upload");
  for (auto amount :
       {"material", "money", "timeSand", "barrackUpgradeUntil", "barrackTrainAmount", "barrackTrainFinish"})
    data.SetField(amount, 0);
  data.SetField("barrackTrainType", "");
  for (auto flag : {"barrackUpgrading", "barrackTraining", "withUnits", "withScroll", "withCompoundScroll",
                    "withItem", "withStrategy", "withBuff"})
    data.SetField(flag, false);
  return data;
}

// Called when the heartbeat leaves; from here on changes wait for the next one.
BSONObject Sync::takeChanges() {
  isAnotherDue_ = false;
  i->serverClock->heartbeatLeaves();
  setPlayerInfo();
  auto brotherhood = BSONObject::obj();
  engine::guarded("heartbeat", [&] { brotherhood = brotherhoodSender(); });
  for (const auto& [member, value] : brotherhoodData_) brotherhood.SetField(member, value);
  auto payload = BSONObject::obj({{"playerData", playerData_}, {"brotherhoodData", brotherhood}});
  beginChanges();
  for (const auto& send : std::exchange(afterHeartbeat_, {})) send();
  return payload;
}

void Sync::begin() {
  beginChanges();
  fullHeartbeat();  // the previous run may not have sent everything
  i->d->db["playerInfo"].SetField("nextFullHearbeat", i->d->serverTime + dayMs);
  answered_ = false;
  sinceLast_ = 0;
  i->r->queue("heartbeatInit", [this] { return takeChanges(); });
}

// A save from an older version has no `lastRuns`, and none is added: the server would take this device for
// one that is up to date.
void Sync::noteRun() {
  auto runs = i->d->db["playerInfo"]["lastRuns"];
  if (runs.exists()) runs.AddField(i->r->run, 1);
  i->d->syncLocalDB();
}

void Sync::heartbeat() {
  if (underWay_) {
    isAnotherDue_ = true;
    return;
  }
  engine::guarded("milestones", [&] { i->analysis->noteMilestones(); });
  i->production->update();
  engine::guarded("the intelligence report", [&] { i->spies->updateLocalInfo(); });
  // The queue refuses this while a failed heartbeat waits for its retry: then the changes go with the next
  // one.
  isAnotherDue_ = !i->r->queue("heartbeat", [this] {
    if (auto runs = i->d->db["playerInfo"]["lastRuns"]; runs.exists()) runs[i->r->run].IncNumber(1);
    return takeChanges();
  });
  underWay_ = true;
}

void Sync::sendAfterHeartbeat(std::function<void()> send) {
  afterHeartbeat_.push_back(std::move(send));
  if (i->production.made()) heartbeat();  // else `periodUpdate` sends it
}

void Sync::ended() {
  underWay_ = false;
  sinceLast_ = isAnotherDue_ ? i->heartbeatInterval : 0;
  waited_ = 0;
  reportAt_ = reportPeriod;
}

void Sync::frame() {
  if (engine::gameClock().slept() > 0) {
    i->r->failedTimes = 0;  // the network may take longer to wake up
    heartbeat();            // other players have acted meanwhile
  }
  auto playerInfo = i->d->db["playerInfo"];
  playerInfo.AddField("nextFullHearbeat", 0);
  if (i->d->isNewDay(playerInfo, "nextFullHearbeat", dayMs)) {
    playerInfo["nextFullHearbeat"].SetNumber(i->d->serverTime + dayMs);
    fullHeartbeat();
  }
}

void Sync::periodUpdate() {
  const auto step = engine::GameClock::fixedStep;
  if (underWay_) {
    waited_ += step;
    if (waited_ <= reportAt_) return;
    reportAt_ += reportPeriod;
    i->analysis->analysisEvent("HeartbeatTimeout", "", "", truncated(waited_));
    return;
  }
  // Data shared with other players is not updated while the player's own changes to it are in flight. Once
  // they have arrived, a heartbeat fetches it at once.
  const bool shares = i->r->hasSharedChanges();
  if (std::exchange(changesShared_, shares) && !shares) sinceLast_ = i->heartbeatInterval;
  sinceLast_ += step;
  const bool isUrgent = !hasSentAll() && sinceLast_ > retryDelay_;
  if ((sinceLast_ >= i->heartbeatInterval || isUrgent) && i->r->globalStatus()) heartbeat();
}

void Sync::endFrame() {
  if (std::exchange(changed_, false)) i->d->syncLocalDB();
  i->d->endFrame();
}

}  // namespace game
