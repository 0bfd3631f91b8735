#include "rules/sync.h"

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "net/remote_database_x.h"
#include "rules/accounts.h"
#include "rules/brotherhood.h"
#include "rules/production.h"
#include "rules/resources.h"
#include "rules/units.h"
#include "rules/updates.h"

namespace game {
namespace {

// What every heartbeat says of the player, changed or not, as far as it is there. First members of
// playerInfo.
constexpr std::string_view ofPlayerInfo[] = {
    "prestige",
    "support",
    "maxPopulation",
    "currentPopulation",
    "timeSand",
    "civilizationRes",
    "money",
    "material",
    "activeNationToken",
    "lastServerTime",
    "councilTributeUntil",
    "gem",
    "dailyNoticeUntil",
    "notice",
    "tutorialFinished",
    "matchBattleCount",
    "campaignBattleCount",
    "broBattleCount",
    "wwBattleCount",
    "preferLng",
    "translationHelped",
    "nextShareNotice",
    "honorNextReward",
    "nextFreeChatReset",
    "chatWorldSend",
    "chatNationSend",
    "storeReviewed",
    "storeReviewDeclined",
    "storeReviewNextNotice",
    "announcementVersion",
    "vip",
    "advancedBuff",
    "pvpData",
    "dailyResourceControl",
    "winRate",
    "rateBattles",
    "broCoin",
    "syncKeys",
};

// Then members of other sections, some under another name.
struct Told {
  std::string_view member, section, name;
};
constexpr Told told[] = {
    {"matchBattling", "battles", "matchBattling"},
    {"matchBattlingTime", "battles", "matchBattlingTime"},
    {"matchBattlingUntil", "battles", "matchBattlingUntil"},
    {"battleCount", "battles", "battleCount"},
    {"aiNextAvaiable", "battles", "aiNextAvaiable"},
    {"aiBattleCount", "battles", "aiBattleCount"},
    {"localUBID", "interact", "ubid"},
    {"scrollUpgrading", "scrolls", "upgrading"},
    {"scrollHarvestTime", "scrolls", "harvestTime"},
    {"scrollHarvestScrollType", "scrolls", "harvestScrollType"},
    {"scrollHarvestScrollID", "scrolls", "harvestScrollID"},
    {"scrollHarvestScrollLv", "scrolls", "harvestScrollLv"},
    {"scrollFallbackScrollLv", "scrolls", "fallbackScrollLv"},
};

constexpr std::string_view flags[] = {
    "withBuilding", "withInteract", "withScroll", "withCompoundScroll", "withItem",  "withUnits",
    "withIntel",    "withStrategy", "withBuff",   "withCivilizations",  "withTasks", "withRTSItem",
    "withMission",  "withBet"};

}  // namespace

// What comes along when a part is marked: its flag, if it has one, and where it stands in the tree.
struct Sync::Source {
  Part part;
  std::string_view flag, member, path;
};

const Sync::Source Sync::sources[] = {
    {Part::buildings, "withBuilding", "buildings", "buildings"},
    {Part::dailyRewards, "", "dailyRewards", "playerInfo.dailyRewards"},
    {Part::pvpData, "", "pvpData", "playerInfo.pvpData"},
    {Part::expedition, "", "expedition", "playerInfo.expedition"},
    {Part::king, "", "king", "playerInfo.king"},
    {Part::king, "", "aurelRewarded", "playerInfo.aurelRewarded"},
    {Part::king, "", "reviewRewarded", "playerInfo.reviewRewarded"},
    {Part::arena, "", "arena", "playerInfo.arena"},
    {Part::dailyTask, "", "dailyTask", "playerInfo.dailyTask"},
    {Part::kingshipBuff, "", "policyBuff", "playerInfo.policyBuff"},
    {Part::kingshipBuff, "", "equipmentBuff", "playerInfo.equipmentBuff"},
    {Part::units, "withUnits", "units", "units"},
    {Part::intel, "withIntel", "intel", "intel"},
    {Part::strategy, "withStrategy", "strategies", "strategies"},
    {Part::buff, "withBuff", "buff", "buff"},
    {Part::playerItems, "withPlayerItems", "playerItems", "playerInfo.items"},
    {Part::mission, "withMission", "missions", "missions"},
    {Part::bet, "withBet", "bet", "bet"},
    {Part::civilizations, "withCivilizations", "civilizations", "civilizations"},
};

Sync::Sync() {
  beginChanges();
  i->r->heartbeatOver = [this] { ended(); };
  const auto answer = [this](BSONObject answer) {
    ended();
    bool taken = false;
    engine::guarded("heartbeat", [&] { taken = i->updates->apply(answer); });
    if (taken)
      answered_ = true;
    else  // perhaps nothing of what it carried was
      i->d->db["playerInfo"].SetField("nextFullHearbeat", 0);
  };
  i->r->answers.on("heartbeatCallback", answer);
  i->r->answers.on("heartbeatInitCallback", answer);
}

void Sync::beginChanges() {
  playerData_ = BSONObject::obj();
  for (auto flag : flags) playerData_.SetField(flag, false);
  parts_.reset();
}

void Sync::mark(Part part) {
  parts_.set(size_t(part));
  for (const auto& source : sources)
    if (source.part == part && !source.flag.empty()) playerData_.SetField(source.flag, true);
}

void Sync::copy(std::string_view member, const XSONObject& part) {
  if (part.exists()) playerData_.SetField(member, part.clone());
}

void Sync::setUnits() {
  i->d->db["playerInfo"].SetField("militaryReduce", 0);
  playerData_.SetField("resetMilitaryReduce", 0);
  mark(Part::units);
}

void Sync::setInteract() {
  playerData_.SetField("withInteract", true);
  auto numbers = BSONObject::obj();
  for (auto name : {"kingCoin", "sendTrops", "usedCoin"})
    numbers.SetField(name, i->d->db["interact"][name].n(0));
  playerData_.SetField("interact", numbers);
}

void Sync::markEntry(std::string_view flag, std::string_view member, std::string_view section,
                     std::string_view id) {
  playerData_.SetField(flag, true);
  playerData_.AddField(member, BSONObject::obj());
  playerData_[member].SetField(id, i->d->get(section)[id].clone());
}

void Sync::copyWhole(std::string_view flag, std::string_view member, std::string_view section) {
  playerData_.SetField(flag, true);
  copy(member, i->d->get(section));
}

void Sync::setRTSItems() { copyWhole("withRTSItems", "rtsItems", "playerInfo.rts.items"); }

void Sync::fullHeartbeat() {
  for (size_t part = 0; part < parts_.size(); ++part) mark(Part(part));
  setUnits();
  setInteract();
  copyWhole("withScroll", "scrolls", "scrolls");
  copyWhole("withCompoundScroll", "compoundScrolls", "compoundScrolls");
  copyWhole("withItem", "items", "items");
  copyWhole("withTasks", "tasks", "tasks");
  setRTSItems();
}

void Sync::setPlayerInfo() {
  auto db = i->d->db;
  for (auto counter : {"aiNextAvaiable", "aiBattleCount"}) db["battles"].AddField(counter, 0);

  const auto playerInfo = db["playerInfo"];
  for (auto member : ofPlayerInfo) copy(member, playerInfo[member]);
  for (const auto& [member, section, name] : told) copy(member, db[section][name]);
  // The balances hold what was dealt with last, so its keys belong to them, on the disk or not.
  playerData_.AddField("syncKeys", BSONObject::obj());
  for (const auto& [key, time] : i->d->ramSynckeys) playerData_["syncKeys"].SetField(key, time.n());

  playerData_.SetField("platform", "Android");
  playerData_.SetField("activeGoogleInternalID", i->r->settings.activeGoogleInternalID);
  playerData_.SetField("clientVersion", i->r->settings.clientVersion);
  playerData_.SetField("militaryPower", i->units->calcMilitaryPower());
  playerData_.SetField("clientMilitaryPower", true);
  const auto worldWar = db["gameSettings"]["worldWarSettings"];
  playerData_.SetField("worldWarVersion", worldWar.exists() ? worldWar["worldWarVersion"].n() : 0);

  // The server sends newer texts for the languages that are named here.
  const auto& language = i->lng->lngName();
  const auto versions = playerInfo["lngVersions"];
  const auto tell = [&](const std::string& code) {
    if (versions.exists()) copy(code + "Version", versions[code + "Version"]);
  };
  tell(i->accounts->clientLng);
  tell(language);
  if (language != "CN" && language != "TW") tell("EN");  // lies under the others
}

BSONObject Sync::brotherhoodData() const {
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
  for (const auto& source : sources)
    if (parts_[size_t(source.part)]) copy(source.member, i->d->get(source.path));
  setPlayerInfo();
  auto payload = BSONObject::obj({{"playerData", playerData_}, {"brotherhoodData", brotherhoodData()}});
  beginChanges();
  return payload;
}

void Sync::begin() {
  beginChanges();
  answered_ = false;
  i->r->queue("heartbeatInit", [this] { return takeChanges(); });
}

void Sync::heartbeat() {
  if (underWay_) return;
  engine::guarded("milestones", [&] { i->analysis->noteMilestones(); });
  i->production->update();
  i->r->queue("heartbeat", [this] { return takeChanges(); });
  underWay_ = true;  // also when the queue still holds one that failed: what is new then goes with the next
}

void Sync::ended() {
  underWay_ = false;
  i->d->timer = 0;
  waited_ = 0;
  reportAt_ = reportPeriod;
}

void Sync::advanceClock() {
  const auto milliseconds = truncated(engine::gameClock().frameTime() * 1000);
  auto playerInfo = i->d->db["playerInfo"];
  i->d->serverTime += milliseconds;
  playerInfo["serverTime"].IncNumber(milliseconds);

  playerInfo.AddField("nextFullHearbeat", 0);
  if (i->d->serverTime >= playerInfo["nextFullHearbeat"].n()) {
    playerInfo["nextFullHearbeat"].SetNumber(i->d->serverTime + dayMs);
    fullHeartbeat();
  }
  playerInfo["prestigeLv"].SetNumber(i->resources->getCurrentLvNumber());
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
  i->d->timer += float(step);
  if (i->d->timer >= i->heartbeatInterval && i->r->globalStatus) heartbeat();
}

}  // namespace game
