#include "rules/opponents.h"

#include "battle/army.h"
#include "data/analysis.h"
#include "data/constants.h"
#include "data/database.h"
#include "data/debug_log.h"
#include "data/level_keys.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/attack.h"
#include "rules/bro_war.h"
#include "rules/cities.h"
#include "rules/gem_offers.h"
#include "rules/guide.h"
#include "rules/reports.h"
#include "rules/resources.h"
#include "rules/vip.h"
#include "ui/popups.h"
#include "ui/wait.h"

namespace game {
namespace {

constexpr std::string_view normal = "normal", target = "target", campaign = "campaign", war = "broWar",
                           aiID = "ai";

// What of his army somebody can lead who was attacked a short while ago.
float militaryFactor(const XSONObject& opponent) {
  constexpr float least = 0.1f;
  return std::max(1 - float(opponent["playerInfo"]["militaryReduce"].n(0)) / 100, least);
}

// What the table says of a kind of units; they have no skills.
XSONObject campaignUnit(const XSONObject& battle, const std::string& type) {
  static const Names none =
      together({"trained", "def"}, joined({"atkSpeed", "atkAccuracy", "atkSplash", "atkCriticalOdd",
                                           "atkCriticalTimes", "armor", "miss", "morale", "rage", "united"},
                                          {"", "Multi"}));
  auto unit = filled(none, 0);
  unit.SetField("atkSpeed", 100);
  unit.SetField("atkAccuracy", 50);
  for (const auto& [member, column] : {std::pair("unitPhase", "Phase"),
                                       {"own", "Own"},
                                       {"atk", "Atk"},
                                       {"health", "Health"},
                                       {"armor", "Armor"}})
    unit.SetField(member, battle[type + column].n());
  return unit;
}

}  // namespace

Opponents::Opponents() {
  auto& answers = i->r->answers;
  answers.onSuccess("randomMatchCallback", this, &Opponents::randomMatchCallback);
  answers.onSuccess("getTargetMatchCallback", this, &Opponents::getTargetMatchCallback);
  answers.onSuccess("brotherhoodRandomMemberMatchCallback", this, &Opponents::enemiesCallback);
  for (const char* name : {"getArenaMatchCallback", "updateArenaBattleResultCallback"})
    answers.onSuccess(name, this, &Opponents::getArenaMatchCallback);
}

// All that is told besides the time is a player, by his id.
void Opponents::Offer::take(const XSONObject& told) {
  validUntil = told["validUntil"].n();
  for (const auto& [id, player] : told)
    if (id != "validUntil") players.SetField(id, player);
}

XSONObject Opponents::opponent(std::string_view mode, std::string_view id) const {
  const auto offer = offers_.find(mode);
  return offer == offers_.end() ? XSONObject() : offer->second.players[id];
}

bool Opponents::isOppCacheValid(std::string_view mode) const {
  const auto offer = offers_.find(mode);
  return offer != offers_.end() && offer->second.validUntil >= i->d->serverTime;
}

// Opening a screen anew hides it first, and then the opponent would be forgotten.
void Opponents::challenge(std::string_view mode, std::string_view id) {
  const bool isOpen = !oppID_.empty();
  mode_ = mode;
  oppID_ = id;
  if (isOpen) return;
  mode == "arena" ? u->openOver("battleUI") : u->open("battleUI");  // the arena waits for what comes of it
}

void Opponents::getNextMatch() {
  if (mode_ == campaign) return getCampaignMatch();
  if (mode_ == war) return isOppCacheValid(war) ? showEnemy() : findEnemy();
  if (mode_ != normal) return;
  if (!isMatchTSEnough()) return u->say("DeployPlayerTSHint", Tone::bad);
  constexpr int few = 3;
  auto& offer = offers_[mode_];
  if (offer.players.HasField(oppID_)) {
    offer.players.RemoveField(oppID_);
    playerUnlockList_.Add(oppID_);
  }
  const bool isAnyone = isOppCacheValid(normal) && offer.players.Count() > 0;
  if (!isAnyone || offer.players.Count() < few) randomMatch(!isAnyone);
  if (isAnyone) showMatch();
}

void Opponents::attacked() {
  if (mode_ == normal) offers_[mode_].players.RemoveField(oppID_);
  forget();
}

void Opponents::forget() {
  if (mode_ == normal) unlockUnusedPlayers();
  if (mode_ == target) offers_.erase(mode_);
  oppID_.clear();
}

int64_t Opponents::getMatchTS() const {
  constexpr int64_t usual = 150;
  const auto key = palaceKey(i->d->db["buildings"]["palaceLv"].n()) + "Match";
  return i->d->db["gameSettings"]["battleTS"][key].n(usual);
}

bool Opponents::isMatchTSEnough() const {
  return i->d->db["playerInfo"]["timeSand"]["curPoints"].n() >= getMatchTS();
}

void Opponents::findMatch() {
  if (!i->attack->checkCanBattle()) return;
  if (!isMatchTSEnough()) return u->say("DeployPlayerTSHint", Tone::bad);
  randomMatch(true);
  i->analysis->analysisEvent("FindMatch", "", "", 1);
}

void Opponents::randomMatch(bool wait) {
  searching_ = wait;
  const auto request = BSONObject::obj(
      {{"winRate", i->attack->loot.getWinRate()}, {"playerUnlockList", playerUnlockList_.clone()}});
  const auto refused = [this](const BSONObject&) { searched(); };
  const bool taken = wait ? u->wait->send("getRandomMatch", request, refused)
                          : i->r->queue("getRandomMatch", request, refused);
  if (taken) playerUnlockList_ = XSONObject::arr();
}

void Opponents::randomMatchCallback(BSONObject answer) {
  auto& offer = offers_[std::string(normal)];
  if (!isOppCacheValid(normal)) offer.players = XSONObject::obj();  // others may have got them meanwhile
  if (const auto players = answer["oppPlayers"]; players.exists() && !emptyTest) offer.take(players);
  searched();
}

// New opponents come while the player still looks at others, too; then they only wait for their turn.
void Opponents::searched() {
  if (std::exchange(searching_, false)) {
    if (showMatch()) return i->guide->finishAndStartNotice("n10a", "n25");
    u->say("matchNotFound", Tone::bad);
    i->guide->finishNotice("n10a");
    u->close("battleUI");
  } else if (oppID_.empty() || mode_ != normal) {
    unlockUnusedPlayers();
  }
}

bool Opponents::showMatch() {
  const auto players = offers_[std::string(normal)].players;
  if (!isOppCacheValid(normal) || players.Count() == 0 || !i->resources->decTimeSand(getMatchTS()))
    return false;
  challenge(normal, players.keyAt(0));
  return true;
}

void Opponents::unlockUnusedPlayers() {
  auto& offer = offers_[std::string(normal)];
  for (const auto& id : offer.players.keys()) playerUnlockList_.Add(id);
  offer = {};
  if (playerUnlockList_.Count() > 0 && i->r->queue("unlockPlayers", playerUnlockList_))
    playerUnlockList_ = XSONObject::arr();
}

void Opponents::getTargetMatch(std::string_view id, std::string_view urid, bool forBrotherhood) {
  if (!i->attack->checkCanBattle()) return;
  auto request = BSONObject::obj({{"targetUUID", id}, {"urid", urid}, {"isRevenge", true}});
  if (forBrotherhood) request.SetField("isBroRevenge", true);
  u->wait->send("getTargetMatch", request,
                [this](const BSONObject&) { u->say("playerInShield", Tone::bad); });
}

void Opponents::getTargetMatchCallback(BSONObject answer) {
  const auto player = answer["targetPlayer"];
  if (!player.exists() || !player["isPlayerAttackable"].b(false)) return u->say("playerInShield", Tone::bad);
  const auto id = player["targetUUID"].str();
  offers_[std::string(target)] = {XSONObject::obj({{id, player}}), player["validUntil"].n()};
  if (!player.HasField("isBroRevenge")) i->reports->useRevenge(answer["urid"].str());
  challenge(target, id);
}

void Opponents::findEnemy() {
  if (!i->attack->checkCanBattle() || !i->broWar->canBattle()) return;
  u->wait->send("getRandomBrotherhoodMemberMatch", BSONObject::obj(),
                [this](const BSONObject&) { u->say("matchNotFound", Tone::bad); });
}

// Some stand in the list whom nobody may fight.
void Opponents::enemiesCallback(BSONObject answer) {
  auto& offer = offers_[std::string(war)];
  offer = {};
  if (const auto told = answer["oppPlayers"]; told.exists()) offer.take(told);
  for (const auto& id : offer.players.keys())
    if (id.find("bazinga") != id.npos) offer.players.RemoveField(id);
  showEnemy();
}

void Opponents::showEnemy() {
  const auto ids = offers_[std::string(war)].players.keys();
  if (!ids.empty()) return challenge(war, ids[size_t(engine::chance().whole(0, int64_t(ids.size())))]);
  u->say("matchNotFound", Tone::bad);
  u->close("battleUI");
}

void Opponents::getArenaMatchCallback(BSONObject answer) { takeArena(answer["oppPlayers"]); }

void Opponents::takeArena(const XSONObject& arena) {
  offers_["arena"] = {arena["matchData"], arena["validUntil"].n()};
  arenaMatchData_ = arena;
}

int64_t Opponents::getCampaignsADay() const {
  return getConstInt(i->d->db, "AI_MAXTIMES_PERDAY") + i->vip->getVIPExtraCampaign();
}

int64_t Opponents::getAICampaignCountdown() const {
  return i->d->db["battles"]["aiNextAvaiable"].n(0) - i->d->serverTime;
}

void Opponents::checkAICD() {
  auto battles = i->d->db["battles"];
  const auto next = battles["aiNextAvaiable"].n(0);
  const bool isOver = next > 0 && (i->d->serverTime >= next || xDebug::allowDebug);
  if (isOver || !battles.HasField("aiNextAvaiable")) endCampaignRest();
}

void Opponents::endCampaignRest() { fill(i->d->db["battles"], {"aiNextAvaiable", "aiBattleCount"}, 0); }

void Opponents::gemRequestClearCampaignCD() {
  i->gemOffers->offer({.event = "clearCampaignCD",
                       .text = text("GemRequestGeneral"),
                       .price = i->gemOffers->calcTimeToGem(2 * getAICampaignCountdown()),
                       .isWanted = [this] { return !isAICampaignAvaiable(); },
                       .grant = [this] { endCampaignRest(); }});
}

void Opponents::getCampaignMatch() {
  if (!i->attack->checkCanBattle() || !isAICampaignAvaiable()) return;
  generateAIPlayer();
  challenge(campaign, aiID);
  i->analysis->analysisEvent("CampaignMatch", "Search", "Campaign", 1);
}

// One of the battles that belong to the barrack's level, or to the nearest one below that has any.
void Opponents::generateAIPlayer() {
  i->analysis->analysisEvent("GenerateAIPlayer", "", "", 1);
  constexpr int64_t highest = 20;
  const auto table = i->d->db["Campaigns"];
  const auto barrack = std::min(i->d->db["buildings"]["barrackLv"].n(), highest);
  int64_t level = -1;
  Names candidates;
  for (const auto& [id, battle] : table) {
    const auto unlock = battle["unlockBarrackLv"].n();
    if (unlock > barrack || unlock < level) continue;
    if (unlock > level) candidates.clear();
    level = unlock;
    candidates.push_back(id);
  }
  const auto id = candidates.at(size_t(engine::chance().whole(0, int64_t(candidates.size()))));
  const auto battle = table[id];

  auto units = XSONObject::obj();
  for (const auto type : unitTypeNames) units.SetField(type, campaignUnit(battle, std::string(type)));
  updateUnitPrice(units);
  auto army = XSONObject::obj(
      {{"battleID", id},
       {"battleName", battle["battleName"].str()},
       {"battleTime", battle["battleTime"].str()},
       {"battleDes", battle["battleDes"].str()},
       {"battles", XSONObject::obj({{"gloryMedals", 0}})},
       {"playerInfo", XSONObject::obj({{"username", battle["battleName"].str()}, {"battleID", id}})},
       {"units", units}});
  army.SetField("aiArmyValue", calcArmyValue(army));
  offers_[std::string(campaign)] = {XSONObject::obj({{aiID, army}}), INT64_MAX};
}

std::vector<Opponents::Defenders> Opponents::getBattleUnitsInfo(const XSONObject& player) {
  std::vector<Defenders> army;
  if (!player.exists()) return army;
  const auto add = [&, factor = militaryFactor(player)](UnitType type, const XSONObject& unit,
                                                        bool isBroArmy) {
    army.push_back({type, unit["unitPhase"].n(), rounded(float(unit["own"].n()) * factor), unit["health"].n(),
                    unit["atk"].n(), unit["star"].n(0), isBroArmy});
  };
  const auto units = player["units"];
  for (UnitType type : unitTypes) add(type, units[nameOf(type)], false);
  if (const auto lent = units["broArmy"]; lent.exists() && lent.HasField("own"))
    if (const auto type = unitTypeNamed(lent["unitType"].str())) add(*type, lent, true);
  return army;
}

bool Opponents::isNationWarTarget(const XSONObject& opponent) const {
  return i->cities->nationWarStatus().contains(opponent["playerInfo"]["nation"].str(""));
}

}  // namespace game
