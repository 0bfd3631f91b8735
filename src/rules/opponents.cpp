#include "rules/opponents.h"

#include "battle/army.h"
#include "data/analysis.h"
#include "data/database.h"
#include "data/keep_last.h"
#include "data/level_keys.h"
#include "data/numbers.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/attack.h"
#include "rules/bro_war.h"
#include "rules/campaigns.h"
#include "rules/cities.h"
#include "rules/guide.h"
#include "rules/reports.h"
#include "rules/resources.h"
#include "ui/popups.h"
#include "ui/wait.h"

namespace game {
namespace {

constexpr std::string_view normal = "normal", target = "target", campaign = "campaign", war = "broWar";

// The part of an opponent's army that can fight. It is smaller for a while after an attack on the opponent.
float militaryFactor(const XSONObject& opponent) {
  constexpr float least = 0.1f;
  return std::max(1 - float(opponent["playerInfo"]["militaryReduce"].n(0)) / 100, least);
}

}  // namespace

Opponents::Opponents() {
  auto& answers = i->r->answers;
  answers.onSuccess("randomMatchCallback", this, &Opponents::randomMatchCallback);
  answers.onSuccess("getTargetMatchCallback", this, &Opponents::getTargetMatchCallback);
  answers.onSuccess("brotherhoodRandomMemberMatchCallback", this, &Opponents::enemiesCallback);
  answers.onSuccess("brotherhoodRandomMatchedCallback", this, &Opponents::moreEnemiesCallback);
  for (const char* name : {"getArenaMatchCallback", "updateArenaBattleResultCallback"})
    answers.onSuccess(name, this, &Opponents::getArenaMatchCallback);
}

// Each member but `validUntil` is a player, by id. An answer without players may lack `validUntil`, too.
void Opponents::Offer::take(const XSONObject& received) {
  validUntil = received["validUntil"].n(validUntil);
  for (const auto& [id, player] : received)
    if (id != "validUntil") players.SetField(id, player);
}

XSONObject Opponents::opponent(std::string_view mode, std::string_view id) const {
  const auto offer = offers_.find(mode);
  return offer == offers_.end() ? XSONObject() : offer->second.players[id];
}

void Opponents::offer(std::string_view mode, const XSONObject& players, int64_t validUntil) {
  offers_[std::string(mode)] = {players, validUntil};
}

bool Opponents::isOppCacheValid(std::string_view mode) const {
  const auto offer = offers_.find(mode);
  return offer != offers_.end() && offer->second.validUntil >= i->d->serverTime;
}

// While the battle screen is open it is not opened again: that would hide it first, and forget the opponent.
void Opponents::challenge(std::string_view mode, std::string_view id) {
  const bool isOpen = !oppID_.empty();
  mode_ = mode;
  oppID_ = id;
  if (isOpen) return;
  mode == "arena" ? u->openOver("battleUI") : u->open("battleUI");  // the arena's screen stays open behind it
}

void Opponents::getNextMatch() {
  if (mode_ == campaign) return i->campaigns->getCampaignMatch();
  if (mode_ == war) return isOppCacheValid(war) ? showEnemy() : findEnemy();
  if (mode_ != normal) return;
  if (!isMatchTSEnough()) return u->say("DeployPlayerTSHint", Tone::bad);
  constexpr int few = 3;
  auto& offer = offers_[mode_];
  if (offer.players.HasField(oppID_)) {
    offer.players.RemoveField(oppID_);
    unlockLater(oppID_);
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

void Opponents::addRateBattleResult(int64_t stars) {
  constexpr int64_t kept = 15;
  auto results = i->d->db["playerInfo"]["rateBattles"];
  results.Add(stars < 1 ? "lose" : "win");
  keepLast(results, kept);
}

int64_t Opponents::getWinRate() {
  constexpr int64_t usual = 65;
  constexpr int enough = 10;
  auto info = i->d->db["playerInfo"];
  const auto results = info["rateBattles"];
  if (results.Count() < enough) return usual;
  int64_t won = 0, lost = 0;
  for (const auto& [none, result] : results) {
    won += result.str() == "win";
    lost += result.str() == "lose";
  }
  const auto rate = rounded(float(won) / float(won + lost) * 100);
  info.SetField("winRate", rate);
  return rate;
}

void Opponents::randomMatch(bool wait) {
  searching_ = wait;
  const auto request =
      BSONObject::obj({{"winRate", getWinRate()}, {"playerUnlockList", playerUnlockList_.clone()}});
  const auto refused = [this](const BSONObject&) { searched(); };
  const bool taken = wait ? u->wait->send("getRandomMatch", request, refused)
                          : i->r->queue("getRandomMatch", request, refused);
  if (taken) playerUnlockList_ = XSONObject::arr();
}

void Opponents::randomMatchCallback(BSONObject answer) {
  auto& offer = offers_[std::string(normal)];
  if (!isOppCacheValid(normal)) offer.players = XSONObject::obj();  // others may have got them since
  if (const auto players = answer["oppPlayers"]; players.exists() && !emptyTest) offer.take(players);
  searched();
}

// New opponents are also requested while the player still looks at others. Then they are only stored.
void Opponents::searched() {
  if (std::exchange(searching_, false)) {
    if (showMatch()) return i->guide->did("findOpponent");
    u->say("matchNotFound", Tone::bad);
    i->guide->did("findNobody");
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

void Opponents::unlockLater(std::string_view id) {
  if (!isGenerated(id)) playerUnlockList_.Add(id);
}

void Opponents::unlockUnusedPlayers() {
  auto& offer = offers_[std::string(normal)];
  for (const auto& id : offer.players.keys()) unlockLater(id);
  offer = {};
  if (playerUnlockList_.Count() > 0 && i->r->queue("unlockPlayers", playerUnlockList_))
    playerUnlockList_ = XSONObject::arr();
}

void Opponents::getTargetMatch(std::string_view id, std::string_view urid, bool forBrotherhood) {
  if (!i->attack->checkCanBattle()) return;
  auto request = BSONObject::obj({{"targetUUID", id}, {"urid", urid}, {"isRevenge", true}});
  if (forBrotherhood) request.SetField("isBroRevenge", true);
  u->wait->send("getTargetMatch", request, i->r->answers.tellWhy("playerInShield"));
}

void Opponents::getTargetMatchCallback(BSONObject answer) {
  const auto player = answer["targetPlayer"];
  if (!player.exists() || !player["isPlayerAttackable"].b(false)) return u->say("playerInShield", Tone::bad);
  const auto id = player["targetUUID"].str();
  offer(target, XSONObject::obj({{id, player}}), player["validUntil"].n());
  if (!player.HasField("isBroRevenge")) i->reports->useRevenge(answer["urid"].str());
  challenge(target, id);
}

void Opponents::findEnemy() {
  if (!i->attack->checkCanBattle() || !i->broWar->canBattle()) return;
  u->wait->send("getRandomBrotherhoodMemberMatch", BSONObject::obj(), i->r->answers.tellWhy("matchNotFound"));
}

// Opponents from an earlier war are removed.
void Opponents::enemiesCallback(BSONObject answer) {
  offers_.erase(std::string(war));
  takeEnemies(answer);
  showEnemy();
}

// An opponent on the battle screen stays there.
void Opponents::moreEnemiesCallback(BSONObject answer) {
  takeEnemies(answer);
  if (oppID_.empty()) showEnemy();
}

// Removes generated opponents, who can't be attacked in a war.
void Opponents::takeEnemies(const BSONObject& answer) {
  auto& offer = offers_[std::string(war)];
  if (const auto received = answer["oppPlayers"]; received.exists()) offer.take(received);
  for (const auto& id : offer.players.keys())
    if (isGenerated(id)) offer.players.RemoveField(id);
}

void Opponents::showEnemy() {
  const auto ids = offers_[std::string(war)].players.keys();
  if (!ids.empty()) return challenge(war, ids[size_t(engine::chance().whole(0, int64_t(ids.size())))]);
  u->say("matchNotFound", Tone::bad);
  u->close("battleUI");
}

void Opponents::getArenaMatchCallback(BSONObject answer) { takeArena(answer["oppPlayers"]); }

// The player in first place may be told neither opponents nor a time until which they are valid.
void Opponents::takeArena(const XSONObject& arena) {
  const auto players = arena["matchData"];
  offer("arena", players.exists() ? players : XSONObject::obj(), arena["validUntil"].n(0));
  arenaMatchData_ = arena;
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
