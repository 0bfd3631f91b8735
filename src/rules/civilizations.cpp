#include "rules/civilizations.h"

#include <algorithm>

#include "data/database.h"
#include "data/durations.h"
#include "data/evolution_bonus.h"
#include "data/numbers.h"
#include "data/unit_types.h"
#include "rules/buff_manager.h"
#include "rules/gem_offers.h"
#include "rules/resources.h"
#include "rules/sync.h"

namespace game {
namespace {

constexpr std::string_view keyWord = "civilization";

std::string keyOf(int64_t civilization) { return std::string(keyWord) + std::to_string(civilization); }

}  // namespace

XSONObject Civilizations::own(int64_t civilization) const {
  return i->d->db["civilizations"][keyOf(civilization)];
}

XSONObject Civilizations::row(int64_t civilization) const {
  return i->d->db["Civilizations"][keyOf(civilization)];
}

std::vector<int64_t> Civilizations::all() const {
  std::vector<int64_t> numbers;
  for (const auto& [key, record] : i->d->db["civilizations"])
    if (const auto number = numberAfter(keyWord, key); getState(number) != State::unknown)
      numbers.push_back(number);
  std::ranges::sort(numbers);
  return numbers;
}

Civilizations::State Civilizations::getState(int64_t civilization) const {
  const auto record = own(civilization);
  if (!record.exists() || !row(civilization).exists()) return State::unknown;
  if (record["curStat"].n() == 1) return State::evolved;
  if (record["upgrading"].b()) return State::evolving;
  return record["unlocked"].n() == 1 ? State::open : State::locked;
}

int64_t Civilizations::getPrice(int64_t civilization) const {
  const auto known = row(civilization);
  return known.exists() ? known["civilizationRes"].n() : 0;
}

bool Civilizations::checkPrice(int64_t civilization) const {
  return i->d->db["playerInfo"]["civilizationRes"]["curPoints"].n() >= getPrice(civilization);
}

int64_t Civilizations::getLaboratoryLv(int64_t civilization) const {
  const auto known = row(civilization);
  return known.exists() ? known["evolutionLabLv"].n() : 0;
}

bool Civilizations::evolve(int64_t civilization) {
  if (getState(civilization) != State::open) return false;
  const auto seconds = rounded(float(row(civilization)["time"].n()) * i->bm->getEvolveTimeFactor());
  if (!i->resources->decCivilizationRes(getPrice(civilization))) return false;
  auto record = own(civilization);
  record.SetField("upgrading", true);
  record.SetField("upgradeUntil", i->d->serverTime + seconds * secondMs);
  i->sync->setCivilizations();
  return true;
}

bool Civilizations::finishNow(int64_t civilization) {
  if (getState(civilization) != State::evolving) return false;
  const auto exp = row(civilization)["expGained"].n();
  auto record = own(civilization);
  record.SetField("upgrading", false);
  record.SetField("upgradeUntil", 0);
  record.SetField("curStat", 1);
  getEvolutionBonus(civilization);
  i->d->db["playerInfo"]["prestige"].IncNumber(exp);
  i->sync->setCivilizations();
  return true;
}

void Civilizations::gemRequestFinishCivilizationUpgrading(int64_t civilization) {
  i->gemOffers->offer({.event = "gemFinishCivilizationUpgrading",
                       .text = text("GemRequestCiv"),
                       .price = i->gemOffers->calcTimeToGem(getCountdown(civilization)),
                       .isWanted = [=, this] { return getState(civilization) == State::evolving; },
                       .grant = [=, this] { finishNow(civilization); },
                       .subject = std::to_string(civilization)});
}

void Civilizations::getEvolutionBonus(int64_t civilization) {
  if (addEvolutionBonus(i->d->db["units"], civilization)) i->sync->setUnits();
}

int64_t Civilizations::getUpgradingCivilizationID() const {
  const auto numbers = all();
  const auto first =
      std::ranges::find(numbers, State::evolving, [&](auto number) { return getState(number); });
  return first == numbers.end() ? 0 : *first;
}

int64_t Civilizations::getCountdown(int64_t civilization) const {
  if (getState(civilization) != State::evolving) return 0;
  return std::max<int64_t>(0, own(civilization)["upgradeUntil"].n() - i->d->serverTime);
}

float Civilizations::getProcess(int64_t civilization) const {
  const auto all = getState(civilization) == State::evolving ? row(civilization)["time"].n() * secondMs : 0;
  return all == 0 ? 1 : 1 - float(getCountdown(civilization)) / float(all);
}

// A forerunner that the player's data lacks counts as not evolved.
std::optional<int64_t> Civilizations::getForerunner(int64_t civilization) const {
  const auto names = row(civilization)["preID"].str("");
  for (size_t from = 0; from < names.size();) {
    const auto to = std::min(names.find('$', from), names.size());
    const auto forerunner = numberAfter("", std::string_view(names).substr(from, to - from));
    if (const auto record = own(forerunner); !record.exists() || record["curStat"].n() != 1)
      return forerunner;
    from = to + 1;
  }
  return {};
}

void Civilizations::eachSecond() {
  const auto lv = i->d->db["buildings"]["evolutionLabLv"].n();
  if (lv < 1) return;
  for (const auto civilization : all()) {
    const auto state = getState(civilization);
    if (state == State::evolving && getCountdown(civilization) == 0) finishNow(civilization);
    if (state != State::locked || getLaboratoryLv(civilization) > lv || getForerunner(civilization)) continue;
    own(civilization).SetField("unlocked", 1);
    i->sync->setCivilizations();
  }
}

}  // namespace game
