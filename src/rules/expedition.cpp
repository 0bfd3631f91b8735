#include "rules/expedition.h"

#include "battle/battle_result.h"
#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/name_lists.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/attack.h"
#include "rules/cities.h"
#include "rules/gem_offers.h"
#include "rules/player_items.h"
#include "rules/resources.h"
#include "rules/rewards.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "rules/units.h"
#include "ui/popups.h"
#include "ui/wait.h"

namespace game {
namespace {

constexpr int64_t battleMs = 10 * secondMs;
constexpr int64_t resetsAPeriod = 6;

}  // namespace

Expedition::Expedition() {
  i->r->answers.onSuccess("getExpeditionMatchCallback", this, &Expedition::getExpeditionMatchCallback);
}

XSONObject Expedition::record() const { return i->d->db["playerInfo"]["expedition"]; }

int64_t Expedition::getExpeditionCountdown() const {
  return i->d->timeLeft(record(), "nextAvailable", gameDayMs);
}

void Expedition::checkExpeditionReset() {
  if (!i->d->isNewDay(record(), "nextReset")) return;
  record().SetField("nextReset", i->d->serverTime + gameDayMs);
  record().SetField("gemResetTimes", 0);
  i->sync->setExpedition();
}

int64_t Expedition::getResetPrice() const {
  constexpr int64_t firstFactor = 3;
  const auto times = record()["gemResetTimes"].n();
  if (isExpeditionAvailable() || times >= resetsAPeriod) return 0;
  return i->gemOffers->calcTimeToGem(getExpeditionCountdown() * (times + firstFactor));
}

void Expedition::gemRequestClearExpeditionCD() {
  i->gemOffers->offer({.event = "clearExpeditionCD",
                       .text = text("GemRequestGeneral"),
                       .price = getResetPrice(),
                       .isWanted = [this] { return getResetPrice() > 0; },
                       .grant =
                           [this] {
                             record().SetField("nextAvailable", 0);
                             record()["gemResetTimes"].IncNumber(1);
                             i->sync->setExpedition();
                           },
                       .subject = ""});
}

bool Expedition::isOver() const {
  return status() == Status::finished && isExpeditionAvailable() &&
         std::ranges::none_of(opponents(), &Opponent::isChestClosed);
}

void Expedition::getExpeditionMatch() {
  if (isUnderWay() && !isOver()) return u->open("expeditionUI");
  if (!isExpeditionAvailable()) return;
  u->wait->send("getExpeditionMatch", {}, i->r->answers.tellWhy("ExpeditionRefused"));
}

void Expedition::getExpeditionMatchCallback(BSONObject answer) {
  const auto opponents = answer["oppPlayers"];
  if (!opponents.exists() || opponents.Count() < 1) return u->say("ExpeditionRefused", Tone::bad);
  record().SetField(
      "run", XSONObject::obj(
                 {{"battleStatus", int(Status::preparing)}, {"battleIndex", 0}, {"opponents", opponents}}));
  i->sync->setExpedition();
  u->open("expeditionUI");
}

Expedition::Status Expedition::status() const {
  return isUnderWay() ? Status(run()["battleStatus"].n()) : Status::preparing;
}

bool Expedition::isFighting() const {
  return status() == Status::fighting || std::ranges::any_of(opponents(), [](const Opponent& one) {
           return one.state == Opponent::State::fighting;
         });
}

PerUnitType<int64_t> Expedition::army() const {
  // While the last battle is still shown, its losses must not be visible yet.
  const bool isShown = isUnderWay() && i->d->serverTime <= run()["shownUntil"].n(0);
  const auto units = isShown ? run()["unitsBefore"] : record()["units"];
  PerUnitType<int64_t> counts{};
  for (UnitType type : unitTypes) counts[type] = units[nameOf(type)]["own"].n();
  return counts;
}

bool Expedition::isReadyToStart() const {
  return isUnderWay() && status() == Status::preparing && isExpeditionAvailable() &&
         std::ranges::any_of(army(), [](int64_t count) { return count > 0; });
}

void Expedition::startBattle() {
  if (!isReadyToStart()) return;
  record().SetField("nextAvailable", i->d->serverTime + gameDayMs);
  run().SetField("battleStatus", int(Status::fighting));
  run().SetField("battleStartTime", i->d->serverTime);
  run().SetField("unitsBkp", record()["units"].clone());
  run().SetField("armyValue", calcArmyValue(attacker()));
  i->sync->setExpedition();
  i->tasks->incDailyTaskNumber(daily::expedition, 1);
}

// The player's own units, in the numbers that are on the expedition.
XSONObject Expedition::attacker() const {
  const auto& db = i->d->db;
  auto units = db["units"].clone();
  for (UnitType type : unitTypes)
    units[nameOf(type)].SetField("own", record()["units"][nameOf(type)]["own"].n());
  return XSONObject::obj({{"playerInfo", XSONObject::obj({{"username", i->d->username}})},
                          {"units", units},
                          {"strategies", db["strategies"].clone()},
                          {"buff", db["buff"].clone()}});
}

// Battles that fell due while the game was closed are resolved one per frame. They wait for the data of
// cities held by the player's side, which give bonuses in battle.
void Expedition::frame() {
  checkExpeditionReset();
  const bool isDue = status() == Status::fighting && i->d->serverTime >= run()["battleStartTime"].n();
  if (isDue && !i->cities->areOwnAwaited()) fight();
}

void Expedition::fight() {
  auto run = this->run();
  const auto index = run["battleIndex"].n(), begun = run["battleStartTime"].n();
  auto opponent = run["opponents"][index];
  i->units->updatePrices();
  auto terms = i->attack->termsOf("expedition", opponent);
  terms.attacker = attacker();
  Battle battle(terms, engine::chance());
  battle.runBattleRounds();
  const auto result = getExpeditionBattleResult(battle, i->d->db["Units"]);
  const auto stars = result["stars"].n();

  opponent.SetField("battling", true);
  opponent.SetField("battleUntil", begun + battleMs);
  opponent.SetField("battleResult", stars);
  run.SetField("shownUntil", begun + battleMs);
  run.SetField("unitsBefore", record()["units"].clone());
  for (UnitType type : unitTypes)
    record()["units"][nameOf(type)]["own"].IncNumber(-result["unitsLost"][nameOf(type)].n(0));
  if (stars < 1 || index + 1 == run["opponents"].Count()) {
    run.SetField("battleStatus", int(Status::finished));
    resetExpeditionUnits();
  } else {
    run.SetField("battleStartTime", begun + battleMs);
    run.SetField("battleIndex", index + 1);
  }
  i->sync->setExpedition();
}

void Expedition::resetExpeditionUnits() {
  const Names types(unitTypeNames.begin(), unitTypeNames.end());
  record().SetField("units", filled(types, XSONObject::obj({{"own", 0}})));
}

void Expedition::confirmQuit() {
  resetExpeditionUnits();
  record().RemoveField("run");
  i->sync->setExpedition();
}

Expedition::Opponent Expedition::opponent(const std::string& id, const XSONObject& record) const {
  using enum Opponent::State;
  Opponent opponent{.id = id, .record = record};
  if (!record["battling"].b(false)) return opponent;
  opponent.left = record["battleUntil"].n() - i->d->serverTime;
  opponent.stars = record["battleResult"].n();
  opponent.state = opponent.left >= 0 ? fighting : opponent.stars < 1 ? lost : won;
  opponent.isChestClosed = opponent.state == won && !record["rewarded"].b(false);
  return opponent;
}

std::vector<Expedition::Opponent> Expedition::opponents() const {
  std::vector<Opponent> all;
  if (isUnderWay())
    for (const auto& [id, record] : run()["opponents"]) all.push_back(opponent(id, record));
  if (!all.empty()) all.back().isLast = true;
  return all;
}

void Expedition::claimRewards(std::string_view id) {
  if (!isUnderWay()) return;
  auto record = run()["opponents"][id];
  if (!record.exists() || !opponent(std::string(id), record).isChestClosed) return;
  record.SetField("rewarded", true);
  i->sync->setExpedition();
  i->rewards->claimRewards(i->rewards->getChestContent("star5"));
  i->d->syncLocalDB();
}

int64_t Expedition::getResurrectPrice() const {
  return i->playerItems->getExpeditionResurrectPrice(run()["armyValue"].n());
}

bool Expedition::canResurrect() const {
  return std::ranges::any_of(opponents(),
                             [](const Opponent& one) { return one.state == Opponent::State::lost; }) &&
         i->d->db["playerInfo"]["gem"].n() >= getResurrectPrice();
}

void Expedition::confirmResurrect() {
  constexpr int64_t pause = secondMs / 2;
  if (!canResurrect()) return;
  const auto price = getResurrectPrice();
  i->resources->incGem(-price);
  auto run = this->run();
  record().SetField("units", run["unitsBkp"].clone());
  run["opponents"][run["battleIndex"].n()].SetField("battling", false);
  run.SetField("battleStatus", int(Status::fighting));
  run.SetField("battleStartTime", i->d->serverTime + pause);
  i->sync->setExpedition();
  i->analysis->analysisEvent("gemBuyExpeditionResurrect", "", "", -price);
}

}  // namespace game
