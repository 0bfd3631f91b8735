#include "rules/stamina.h"

#include <algorithm>

#include "data/database.h"
#include "data/durations.h"
#include "data/name_lists.h"
#include "rules/gem_offers.h"
#include "rules/ledger.h"
#include "rules/rewards.h"
#include "rules/sync.h"

namespace game {
namespace {

constexpr int stages = 9;

std::string stage(int number, std::string_view what) {
  return "s" + std::to_string(number) + std::string(what);
}

}  // namespace

XSONObject Stamina::data() const { return i->d->db["playerInfo"]["pvpData"]; }

bool Stamina::isRunning(std::string_view package) const {
  return i->d->serverTime <= i->d->db["playerInfo"]["advancedBuff"][package].n(0);
}

int64_t Stamina::getStaminaMax() const {
  const auto settings = i->d->db["gameSettings"];
  return settings["pvpControl"]["maxStamina"].n() +
         (isRunning("StaminaLimit") ? settings["itemControlV2"]["StaminaLimit"]["effect"].n() : 0);
}

void Stamina::incStamina(int64_t add) {
  auto current = data()["currentStamina"];
  current.SetNumber(std::min(current.n() + add, getStaminaMax()));
}

void Stamina::gemRequestBuyStamina() {
  const auto rules = i->d->db["gameSettings"]["pvpControl"];
  const auto missing = [this] {
    return i->d->db["gameSettings"]["pvpControl"]["maxStamina"].n() - data()["currentStamina"].n();
  };
  const auto add = missing();
  i->gemOffers->offer({.event = "buyStamina",
                       .text = text("RefillConfirm"),
                       .price = i->gemOffers->calcTimeToGem(add * rules["staminaMinPrice"].n() * minuteMs),
                       .isWanted = [=] { return missing() > 0; },
                       .grant = [=, this] { incStamina(add); }});
}

int64_t Stamina::getPvPStaminaCost() const {
  return isRunning("StaminaUnlimited") ? 0 : i->d->db["gameSettings"]["pvpControl"]["battleCost"].n();
}

Entries Stamina::attackEntries() {
  readyStage();  // resets the counters when a new day has begun
  const auto cost = getPvPStaminaCost();
  return {{"playerInfo.pvpData.currentStamina", -cost}, {"playerInfo.pvpData.usedStamina", cost}};
}

bool Stamina::decAttackStamina() { return i->ledger->spend(attackEntries()); }

// The lowest stage that is reached but not paid; 0 when there is none. Resets all stages when a new day has
// begun.
int Stamina::readyStage() {
  auto today = data();
  if (i->d->isNewDay(today, "nextReset")) {
    today.SetField("usedStamina", 0);
    fill(today, numbered("s", 1, stages, "Rewarded"), false);
    today.SetField("nextReset", i->d->serverTime + gameDayMs);
    i->sync->setPVPData();
  }
  const auto rules = i->d->db["gameSettings"]["pvpControl"];
  for (int k = 1; k <= stages; ++k)
    if (today["usedStamina"].n() >= rules[stage(k, "RewardMin")].n() && !today[stage(k, "Rewarded")].b())
      return k;
  return 0;
}

int64_t Stamina::missingForReward() const {
  const auto rules = i->d->db["gameSettings"]["pvpControl"];
  for (int k = 1; k <= stages; ++k)
    if (!data()[stage(k, "Rewarded")].b())
      return std::max<int64_t>(0, rules[stage(k, "RewardMin")].n() - data()["usedStamina"].n());
  return 0;
}

void Stamina::claimPvPRewards() {
  const int ready = readyStage();
  if (ready == 0) return;
  data().SetField(stage(ready, "Rewarded"), true);
  i->sync->setPVPData();
  i->rewards->claimRewards(i->rewards->getChestContent());
}

}  // namespace game
