#include "rules/sync.h"

#include "data/analysis.h"
#include "data/database.h"
#include "data/lng_manager.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "net/remote_database_x.h"
#include "rules/production.h"
#include "rules/resources.h"
#include "rules/units.h"
#include "rules/updates.h"

namespace game {
namespace {

constexpr int64_t day = 86'400'000;

// What every heartbeat says of the player, whether it changed or not.
struct Summary {
  std::string_view member, source;
  std::string_view needs = {};  // left out when this is missing
};
constexpr Summary summary[] = {
    {"prestige", "playerInfo.prestige"},
    {"support", "playerInfo.support"},
    {"maxPopulation", "playerInfo.maxPopulation"},
    {"currentPopulation", "playerInfo.currentPopulation"},
    {"timeSand", "playerInfo.timeSand"},
    {"civilizationRes", "playerInfo.civilizationRes"},
    {"money", "playerInfo.money"},
    {"material", "playerInfo.material"},
    {"activeNationToken", "playerInfo.activeNationToken"},
    {"lastServerTime", "playerInfo.lastServerTime"},
    {"councilTributeUntil", "playerInfo.councilTributeUntil"},
    {"gem", "playerInfo.gem"},
    {"dailyNoticeUntil", "playerInfo.dailyNoticeUntil"},
    {"notice", "playerInfo.notice"},
    {"tutorialFinished", "playerInfo.tutorialFinished"},
    {"matchBattleCount", "playerInfo.matchBattleCount"},
    {"campaignBattleCount", "playerInfo.campaignBattleCount"},
    {"broBattleCount", "playerInfo.broBattleCount"},
    {"wwBattleCount", "playerInfo.wwBattleCount"},
    {"preferLng", "playerInfo.preferLng", "playerInfo.preferLng"},
    {"translationHelped", "playerInfo.translationHelped", "playerInfo.translationHelped"},
    {"nextShareNotice", "playerInfo.nextShareNotice", "playerInfo.nextShareNotice"},
    {"honorNextReward", "playerInfo.honorNextReward", "playerInfo.honorNextReward"},
    {"nextFreeChatReset", "playerInfo.nextFreeChatReset", "playerInfo.nextFreeChatReset"},
    {"chatWorldSend", "playerInfo.chatWorldSend", "playerInfo.nextFreeChatReset"},
    {"chatNationSend", "playerInfo.chatNationSend", "playerInfo.nextFreeChatReset"},
    {"storeReviewed", "playerInfo.storeReviewed", "playerInfo.storeReviewed"},
    {"storeReviewDeclined", "playerInfo.storeReviewDeclined", "playerInfo.storeReviewed"},
    {"storeReviewNextNotice", "playerInfo.storeReviewNextNotice", "playerInfo.storeReviewed"},
    {"announcementVersion", "playerInfo.announcementVersion", "playerInfo.announcementVersion"},
    {"vip", "playerInfo.vip", "playerInfo.vip"},
    {"advancedBuff", "playerInfo.advancedBuff", "playerInfo.advancedBuff"},
    {"pvpData", "playerInfo.pvpData", "playerInfo.pvpData"},
    {"dailyResourceControl", "playerInfo.dailyResourceControl", "playerInfo.dailyResourceControl"},
    {"winRate", "playerInfo.winRate", "playerInfo.winRate"},
    {"rateBattles", "playerInfo.rateBattles", "playerInfo.rateBattles"},
    {"broCoin", "playerInfo.broCoin", "playerInfo.broCoin"},
    {"syncKeys", "playerInfo.syncKeys", "playerInfo.syncKeys"},
    {"matchBattling", "battles.matchBattling"},
    {"matchBattlingTime", "battles.matchBattlingTime"},
    {"matchBattlingUntil", "battles.matchBattlingUntil"},
    {"battleCount", "battles.battleCount"},
    {"aiNextAvaiable", "battles.aiNextAvaiable"},
    {"aiBattleCount", "battles.aiBattleCount"},
    {"localUBID", "interact.ubid"},
    {"scrollUpgrading", "scrolls.upgrading"},
    {"scrollHarvestTime", "scrolls.harvestTime"},
    {"scrollHarvestScrollType", "scrolls.harvestScrollType"},
    {"scrollHarvestScrollID", "scrolls.harvestScrollID"},
    {"scrollHarvestScrollLv", "scrolls.harvestScrollLv"},
    {"scrollFallbackScrollLv", "scrolls.fallbackScrollLv"},
};

constexpr std::string_view flags[] = {
    "withBuilding", "withInteract", "withScroll", "withCompoundScroll", "withItem",  "withUnits",
    "withIntel",    "withStrategy", "withBuff",   "withCivilizations",  "withTasks", "withRTSItem",
    "withMission",  "withBet"};

}  // namespace

// One part of the player's state: what says that it comes along, and where it stands.
struct Sync::Source {
  std::string_view flag;  // none for some
  std::string_view member, path;
};

// In the order of `Part`.
const Sync::Source Sync::sources[] = {
    {"withBuilding", "buildings", "buildings"},
    {"", "dailyRewards", "playerInfo.dailyRewards"},
    {"", "pvpData", "playerInfo.pvpData"},
    {"", "expedition", "playerInfo.expedition"},
    {"", "king", "playerInfo.king"},
    {"", "arena", "playerInfo.arena"},
    {"", "dailyTask", "playerInfo.dailyTask"},
    {"", "policyBuff", "playerInfo.policyBuff"},
    {"withUnits", "units", "units"},
    {"withIntel", "intel", "intel"},
    {"withStrategy", "strategies", "strategies"},
    {"withBuff", "buff", "buff"},
    {"withPlayerItems", "playerItems", "playerInfo.items"},
    {"withMission", "missions", "missions"},
    {"withBet", "bet", "bet"},
    {"withCivilizations", "civilizations", "civilizations"},
};

Sync::Sync() {
  beginChanges();
  i->r->heartbeatOver = [this] { ended(); };
  const auto answer = [this](BSONObject answer) {
    ended();
    answered_ |= i->updates->apply(answer);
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
  const auto& source = sources[size_t(part)];
  parts_.set(size_t(part));
  if (!source.flag.empty()) playerData_.SetField(source.flag, true);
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
    numbers.SetField(name, i->d->db["interact"][name].n());
  playerData_.SetField("interact", numbers);
}

void Sync::markEntry(std::string_view flag, std::string_view member, std::string_view section,
                     std::string_view id) {
  playerData_.SetField(flag, true);
  playerData_.AddField(member, BSONObject::obj());
  playerData_[member].SetField(id, i->d->get(section)[id].clone());
}

void Sync::setTask(std::string_view id) { markEntry("withTasks", "tasks", "tasks", id); }

void Sync::copyWhole(std::string_view flag, std::string_view member, std::string_view section) {
  playerData_.SetField(flag, true);
  playerData_.SetField(member, i->d->get(section).clone());
}

void Sync::setRTSItems() { copyWhole("withRTSItems", "rtsItems", "playerInfo.rts.items"); }

void Sync::fullHeartbeat() {
  setBuilding();
  copyWhole("withScroll", "scrolls", "scrolls");
  copyWhole("withCompoundScroll", "compoundScrolls", "compoundScrolls");
  copyWhole("withItem", "items", "items");
  setUnits();
  setIntel();
  setStrategy();
  setBuff();
  setMission();
  setBet();
  setCivilizations();
  copyWhole("withTasks", "tasks", "tasks");
  setRTSItems();
}

void Sync::setPlayerInfo() {
  auto db = i->d->db;
  for (auto counter : {"aiNextAvaiable", "aiBattleCount"}) db["battles"].AddField(counter, 0);

  for (const auto& [member, source, needs] : summary)
    if (needs.empty() || i->d->get(needs).exists()) playerData_.SetField(member, i->d->get(source).clone());

  playerData_.SetField("platform", "Android");
  playerData_.SetField("activeGoogleInternalID", i->r->settings.activeGoogleInternalID);
  playerData_.SetField("clientVersion", i->r->settings.clientVersion);
  playerData_.SetField("militaryPower", i->units->calcMilitaryPower());
  playerData_.SetField("clientMilitaryPower", true);
  const auto worldWar = db["gameSettings"]["worldWarSettings"];
  playerData_.SetField("worldWarVersion", worldWar.exists() ? worldWar["worldWarVersion"].n() : 0);
  // English lies under every language.
  for (const auto& code : {i->lng->lngName(), std::string("EN")}) {
    const auto version = db["playerInfo"]["lngVersions"][code + "Version"];
    if (version.exists()) playerData_.SetField(code + "Version", version.n());
  }
}

BSONObject Sync::brotherhoodData() const {
  const auto ubid = i->d->db["interact"]["ubid"].str("");
  if (ubid.empty()) return BSONObject::obj();
  const auto members = i->d->db["brotherhood"]["members"];
  const bool president = members[i->d->uuid].exists() && members[i->d->uuid]["president"].n() == 1;
  auto data = BSONObject::obj({{"serviceClass", "ServiceBrotherhoodHeartbeat"},
                               {"username", i->d->username},
                               {"password", i->d->password},
                               {"mode", president ? "upload" : "get"},
                               {"ubid", ubid}});
  if (!president) return data;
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
  const auto copy = [&](std::string_view member, std::string_view path) {
    if (const auto part = i->d->get(path); part.exists()) playerData_.SetField(member, part.clone());
  };
  for (size_t k = 0; k < parts_.size(); ++k)
    if (parts_[k]) copy(sources[k].member, sources[k].path);
  if (parts_[size_t(Part::king)])
    for (auto rewarded : {"aurelRewarded", "reviewRewarded"})
      copy(rewarded, std::string("playerInfo.") + rewarded);
  if (parts_[size_t(Part::kingshipBuff)]) copy("equipmentBuff", "playerInfo.equipmentBuff");
  setPlayerInfo();

  auto payload = BSONObject::obj({{"playerData", playerData_}, {"brotherhoodData", brotherhoodData()}});
  beginChanges();
  return payload;
}

void Sync::begin() {
  beginChanges();
  answered_ = false;
  heartbeatInit();
}

void Sync::heartbeatInit() {
  underWay_ = i->r->queue("heartbeatInit", [this] { return takeChanges(); });
}

void Sync::heartbeat() {
  if (underWay_) return;
  if (!answered_) return heartbeatInit();  // the first one got no good answer
  engine::guarded("milestones", [&] { i->analysis->noteMilestones(); });
  i->production->update();
  underWay_ = i->r->queue("heartbeat", [this] { return takeChanges(); });
}

void Sync::ended() {
  underWay_ = false;
  i->d->timer = 0;
  waited_ = 0;
  reportAt_ = reportPeriod;
}

void Sync::advanceClock() {
  const auto milliseconds = int64_t(engine::gameClock().frameTime() * 1000);
  auto playerInfo = i->d->db["playerInfo"];
  i->d->serverTime += milliseconds;
  playerInfo["serverTime"].IncNumber(milliseconds);

  playerInfo.AddField("nextFullHearbeat", 0);
  if (i->d->serverTime >= playerInfo["nextFullHearbeat"].n()) {
    fullHeartbeat();
    playerInfo["nextFullHearbeat"].SetNumber(i->d->serverTime + day);
  }
  playerInfo["prestigeLv"].SetNumber(i->resources->getCurrentLvNumber());
}

void Sync::periodUpdate() {
  const auto step = engine::GameClock::fixedStep;
  if (underWay_) {
    waited_ += step;
    if (waited_ <= reportAt_) return;
    reportAt_ += reportPeriod;
    i->analysis->analysisEvent("HeartbeatTimeout", "", "", int64_t(waited_));
    return;
  }
  i->d->timer += float(step);
  if (i->d->timer >= i->heartbeatInterval && i->r->globalStatus) heartbeat();
}

}  // namespace game
