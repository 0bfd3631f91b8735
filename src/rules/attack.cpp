#include "rules/attack.h"

#include "battle/modes.h"
#include "data/analysis.h"
#include "data/database.h"
#include "data/debug_log.h"
#include "data/durations.h"
#include "data/level_keys.h"
#include "data/numbers.h"
#include "data/secrets.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/arena.h"
#include "rules/bro_war.h"
#include "rules/buff_manager.h"
#include "rules/campaigns.h"
#include "rules/honor.h"
#include "rules/inventory.h"
#include "rules/ledger.h"
#include "rules/missions.h"
#include "rules/opponents.h"
#include "rules/reports.h"
#include "rules/resources.h"
#include "rules/stamina.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "rules/units.h"
#include "ui/popups.h"

namespace game {
namespace {

constexpr std::string_view command = "normalBattle";
constexpr int64_t battleSeconds = 10;

}  // namespace

// A battle mode: the daily task, `playerInfo` counter and council mission that its attacks raise.
struct Attack::Mode {
  std::string_view name, dailyTask = {}, counter = {};
  std::string_view mission = {};        // what it is called in the settings of the missions
  std::string_view reportCommand = {};  // the command that reports a battle fought by the client
};

const Attack::Mode& Attack::modeNamed(std::string_view name) {
  static constexpr Mode modes[] = {{"normal", daily::raid, "matchBattleCount", "pvp", "updateBattleResult"},
                                   {"target", daily::revenge},
                                   {"arena", daily::arena, "", "", "updateArenaBattleResult"},
                                   {"campaign", daily::campaign, "campaignBattleCount", "pve"},
                                   {"broWar", "", "broBattleCount", "", "updateBrotherhoodBattleResult"}};
  const auto* mode = std::ranges::find(modes, name, &Mode::name);
  if (mode == std::end(modes)) throw std::invalid_argument("nobody is attacked in mode " + std::string(name));
  return *mode;
}

bool Attack::canBattle() const { return !i->r->isAwaited(command); }

bool Attack::isBattling() const { return !canBattle() || i->d->db["battles"]["matchBattling"].b(); }

bool Attack::checkCanBattle() const {
  const bool hasArmy = i->units->hasSoldiers(), isReady = hasArmy && !isBattling();
  if (!isReady) u->say(hasArmy ? "BattleNeedWait" : "BattleNeedTroop", Tone::bad);
  return isReady;
}

bool Attack::isAttackStaminaEnough() const {
  return i->d->db["playerInfo"]["pvpData"]["currentStamina"].n() >= i->stamina->getPvPStaminaCost();
}

int64_t Attack::getAttackTS() const {
  constexpr int64_t usual = 800;
  return i->d->db["gameSettings"]["battleTS"][palaceKey(i->d->db["buildings"]["palaceLv"].n())].n(usual);
}

float Attack::getFTKValid() const {
  constexpr float usual = 0.033f;
  const auto key = "BARRACK_" + std::to_string(i->d->db["buildings"]["barrackLv"].n()) + "_VALID";
  const auto valid = i->d->db["gameSettings"]["constControl"][key];
  return valid.exists() ? float(valid.n()) / 1000 : usual;
}

BattleHonor Attack::getBattleHonorInfo(const XSONObject& opponent) const {
  const auto& db = i->d->db;
  return game::getBattleHonorInfo(db["gameSettings"], db["buildings"]["barrackLv"].n(),
                                  i->honor->getPlayerHonor(), opponent["battles"]["gloryMedals"].n(), 3);
}

std::optional<BattleLoot> Attack::getBattleLootInfo(std::string_view mode, const XSONObject& opponent) {
  const auto& db = i->d->db;
  return game::getBattleLootInfo(db["gameSettings"], mode, opponent, calcArmyValue(db),
                                 dailyLoot(mode, opponent), 3, engine::chance());
}

int64_t Attack::getBattleExpInfo(std::string_view mode) const {
  return game::getBattleExpInfo(i->d->db["gameSettings"], mode, 3);
}

DailyLoot Attack::dailyLoot(std::string_view mode, const XSONObject& opponent) {
  return {.honorStage = i->honor->getHonorStageNr(),
          .moneyReduce = loot.getMoneyReduce(),
          .materialReduce = loot.getMaterialReduce(),
          .isNationWarTarget = mode == "normal" && i->opponents->isNationWarTarget(opponent)};
}

BattleTerms Attack::termsOf(std::string_view mode, const XSONObject& opponent) const {
  const auto& db = i->d->db;
  return {.attacker = db,
          .defender = opponent,
          .gameSettings = db["gameSettings"],
          .mode = std::string(mode),
          .now = i->d->serverTime,
          .bonuses = i->bm->getBattleBonuses(),
          .isLogged = xDebug::allowDebug};
}

BattleStakes Attack::stakesOf(std::string_view mode, std::string_view id, const XSONObject& opponent,
                              int64_t seconds) {
  const auto& db = i->d->db;
  const std::string name(mode);
  return {.oppID = std::string(id),
          .barrackLv = db["buildings"]["barrackLv"].n(),
          .loot = dailyLoot(mode, opponent),
          .scrolls = [this, name](int stars) { return i->inventory->getScroll(name, stars); },
          .items = [this, name](int stars) { return i->inventory->getItem(name, stars); },
          .unitsTable = db["Units"],
          .seconds = xDebug::allowDebug ? 1 : seconds};
}

void Attack::markBattling(const XSONObject& report) {
  auto battles = i->d->db["battles"];
  const auto until = report["validTimestamp"].n(), left = until - i->d->serverTime;
  if (left <= 0) return;  // the answer to an attack from before a restart
  battles.SetField("matchBattling", true);
  battles.SetField("matchBattlingTime", left);
  battles.SetField("matchBattlingUntil", until);
}

XSONObject Attack::resultOf(const Battle& battle, std::string_view id) {
  const auto& terms = battle.terms();
  const auto stakes = stakesOf(terms.mode, id, terms.defender, battleSeconds);
  const auto report = buildBattleResult(battle, stakes, engine::chance());
  for (const auto& [label, member] : {std::pair("attackerLostPercentage", "attackerLostPercentage"),
                                      {"expGained", "expGained"},
                                      {"revenueRatio", "revenueRatio"},
                                      {"warValue", "warValue"},
                                      {"netRevenue", "relativeRevenue"}})
    i->analysis->analysisEvent("FTK", "", label, report[member].n());
  return report;
}

void Attack::finishBattle(const Battle& battle, std::string_view id) {
  const auto report = resultOf(battle, id);
  i->reports->addAttackReport(report);
  i->d->db["battles"]["battleCount"].IncNumber(1);
  markBattling(report);
  const auto& mode = modeNamed(battle.terms().mode);
  const bool counts = mode.name != "arena" || report["stars"].n() > 0;
  if (!mode.reportCommand.empty() && counts) i->r->queue(mode.reportCommand, report);
}

void Attack::applyLossesToUnits(const Army& army) {
  for (const Legion& legion : army.legions())
    if (!legion.borrowed) i->d->db["units"][nameOf(legion.unitType)]["own"].IncNumber(-legion.totalLost);
  i->units->updateCurrentPopulation();
  i->sync->setUnits();
}

bool Attack::isOpen(std::string_view mode) const {
  return mode == "campaign" ? i->campaigns->isAICampaignAvaiable()
                            : mode != "broWar" || i->broWar->canBattle();
}

// Checks everything before anything is paid.
bool Attack::attack() {
  const auto& mode = modeNamed(i->opponents->mode());
  const auto id = i->opponents->oppID();
  const auto opponent = i->opponents->opponent();
  if (!checkCanBattle()) return false;
  if (!opponent.exists() || !i->opponents->isOppCacheValid(mode.name)) {
    u->say("TimeoutRematch", Tone::bad);
    return false;
  }
  if (battleMode(mode.name).takesStamina && !isAttackStaminaEnough()) return false;
  if (!isOpen(mode.name) || !i->sync->hasSentAll()) return false;
  if (mode.name == "arena" && !i->arena->getArenaAttackCost().isEnough) return false;

  auto db = i->d->db;
  const bool isFirst = mode.name == "normal" && db["battles"]["battleCount"].n() == 0;
  if (mode.name == "normal") uploadSample();
  if (isFirst)
    fightFirst(id, opponent);
  else if (!send(mode, id, opponent))
    return false;
  i->tasks->needUpdate();
  i->opponents->attacked();
  i->d->syncLocalDB();
  u->close("battleUI");
  return true;
}

void Attack::fightFirst(const std::string& id, const XSONObject& opponent) {
  i->units->updatePrices();
  const Battle battle(termsOf("normal", opponent), engine::chance());
  const auto report = buildFirstBattleResult(battle, stakesOf("normal", id, opponent, 0), engine::chance());
  i->reports->addAttackReport(report);
  const auto& mode = modeNamed("normal");
  i->ledger->spend(costsOf(mode));
  i->missions->addBattleMissionPoints(mode.mission);
  i->analysis->analysisEvent("FTK", "", "expGained", report["expGained"].n());
}

// All that the server needs to resolve the attack.
BSONObject Attack::challengeTo(std::string_view mode, std::string_view id, const XSONObject& opponent) {
  const auto daily = dailyLoot(mode, opponent);
  const bool isBroRevenge = opponent.HasField("isBroRevenge");
  auto challenge = BSONObject::obj({{"mode", mode},
                                    {"attackerID", i->d->uuid},
                                    {"defenderID", id},
                                    {"moneyReduce", rounded(daily.moneyReduce * 100)},
                                    {"materialReduce", rounded(daily.materialReduce * 100)},
                                    {"isNationWarTarget", daily.isNationWarTarget},
                                    {"honorStage", daily.honorStage},
                                    {"isBroRevenge", isBroRevenge}});
  const bool isGenerated = mode == "normal" && Opponents::isGenerated(id);
  if (isGenerated) challenge.SetField("bazinga", true);
  if (isGenerated || mode == "campaign") challenge.SetField("defenderRaw", opponent.clone());
  if (isBroRevenge) challenge.SetField("broURID", opponent["broURID"].str());
  for (int stars = 1; stars <= 3; ++stars) {
    challenge.SetField("estimateScrolls" + std::to_string(stars), i->inventory->getScroll(mode, stars));
    challenge.SetField("estimateItems" + std::to_string(stars), i->inventory->getItem(mode, stars));
  }
  return challenge;
}

// The ledger's entries for an attack: its price and its counters.
Entries Attack::costsOf(const Mode& mode) {
  auto entries = battleMode(mode.name).takesStamina ? i->stamina->attackEntries()
                 : mode.name == "arena"             ? i->arena->attackEntries()
                 : mode.name == "campaign"          ? campaignEntries()
                                                    : Entries();
  if (mode.name == "normal") entries.emplace_back("battles.battleCount", 1);
  if (mode.name == "broWar") entries.emplace_back("brotherhood.members." + i->d->uuid + ".chanceLeft", -1);
  if (!mode.counter.empty()) entries.emplace_back("playerInfo." + std::string(mode.counter), 1);
  return entries;
}

// The last campaign of a day starts a rest of one day.
Entries Attack::campaignEntries() const {
  const auto battles = i->d->db["battles"];
  const auto fought = battles["aiBattleCount"].n();
  if (fought + 1 < i->campaigns->getCampaignsADay()) return {{"battles.aiBattleCount", 1}};
  return {{"battles.aiBattleCount", -fought},
          {"battles.aiNextAvaiable", i->d->serverTime + dayMs - battles["aiNextAvaiable"].n(0)}};
}

bool Attack::send(const Mode& mode, const std::string& id, const XSONObject& opponent) {
  auto battles = i->d->db["battles"];
  const auto duration = battleSeconds * secondMs, until = i->d->serverTime + duration;
  auto entries = costsOf(mode);
  entries.emplace_back("battles.matchBattlingUntil", until - battles["matchBattlingUntil"].n(0));
  const auto refused = [this, isArena = mode.name == "arena"] {
    if (isArena) i->arena->getFreeMatch();
  };
  if (!i->ledger->order({.command = command,
                         .parameter = challengeTo(mode.name, id, opponent),
                         .entries = entries,
                         .refusedText = "BattleRefused",
                         .refused = refused}))
    return false;
  battles.SetField("matchBattling", true);
  battles.SetField("matchBattlingTime", duration);
  if (mode.name == "broWar") i->analysis->analysisEvent("decBroWarChance", "", "", 1);
  if (const auto gems = std::ranges::find(entries, "playerInfo.gem", &Entries::value_type::first);
      gems != entries.end())  // only attacks in the arena cost gems
    i->analysis->analysisEvent("GemCostArenaAttack", "", "", gems->second);
  return true;
}

void Attack::fought(const XSONObject& challenge) {
  const auto& mode = modeNamed(challenge["mode"].str());
  if (mode.name == "target")
    i->tasks->setDailyTaskNumber(mode.dailyTask, 1);
  else if (!mode.dailyTask.empty())
    i->tasks->incDailyTaskNumber(mode.dailyTask, 1);
  if (!mode.mission.empty()) i->missions->addBattleMissionPoints(mode.mission);
  if (!challenge["isBroRevenge"].b(false)) return;
  const auto coins = i->d->db["gameSettings"]["broControl"]["revengeMulti"].n();
  i->resources->incBroCoin(coins);
  u->say("BroDonationNotice", {std::to_string(coins)}, Tone::good);
}

void Attack::checkBattleStatus() {
  auto battles = i->d->db["battles"];
  if (!battles["matchBattling"].b() || i->d->timeLeft(battles, "matchBattlingUntil", minuteMs) > 0) return;
  battles.SetField("matchBattling", false);
  battles.SetField("matchBattlingUntil", 0);
}

// At every third battle, sends the server a snapshot of the player for those who tune the game.
void Attack::uploadSample() {
  const auto& db = i->d->db;
  if (db["battles"]["battleCount"].n() % 3 != 0) return;
  auto sample = BSONObject::obj();
  for (const char* section : {"playerInfo", "units", "battles", "strategies", "buff"})
    sample.SetField(section, db[section].clone());
  for (const char* reports : {"attackReports", "defenseReports"}) sample["battles"].RemoveField(reports);
  removeSecrets(sample);
  i->r->queue("uploadSingularSample", sample);
  i->analysis->analysisEvent("UploadSingularSample", "", "", i->honor->getPlayerHonor());
}

}  // namespace game
