#include "rules/research.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/earth.h"
#include "data/numbers.h"
#include "data/strategies.h"
#include "engine/device.h"
#include "rules/buff_manager.h"
#include "rules/gem_offers.h"
#include "rules/resources.h"
#include "rules/sync.h"

namespace game {
namespace {

// The first three scrolls help the city, the others each teach a skill.
constexpr int64_t byNight = 1, byDay = 2, firstSkill = 4;
constexpr std::string_view cityMagic[] = {"DarkPower", "ApolloPower", "GoldenEra"};
static_assert(firstSkill + skillNames.size() == Research::lastMagic + 1);

// 0 for a scroll that is no magic.
int64_t magicNumber(std::string_view scroll) {
  const auto number = numberAfter("scroll", scroll);
  return number > 0 && number <= Research::lastMagic ? number : 0;
}

std::string magicName(int64_t number) {
  return std::string(number < firstSkill ? cityMagic[number - 1]
                                         : skillNames.at(size_t(number - firstSkill)));
}

}  // namespace

XSONObject Research::own(std::string_view strategy) const { return i->d->db["strategies"][strategy]; }

int64_t Research::getStrategyRawStrength(std::string_view strategy) const {
  const auto record = own(strategy);
  return record.exists() ? record["raw"].n() : 0;
}

int64_t Research::getStrategyMaxStrength(std::string_view strategy) const {
  const auto row = i->d->db["Strategies"][strategy];
  return row.exists() ? row["maxStrength"].n() : 0;
}

bool Research::isStrategyMaxStrength(std::string_view strategy) const {
  return own(strategy).exists() && getStrategyRawStrength(strategy) >= getStrategyMaxStrength(strategy);
}

int64_t Research::getStrategyLv(std::string_view strategy) const {
  return i->d->db["gameSettings"]["strategyControl"][strategy].n(0);
}

std::optional<Research::Step> Research::getStrategyUpgrade(std::string_view strategy) const {
  const auto table = i->d->db["Strategies"], row = table[strategy];
  if (!own(strategy).exists() || !row.exists()) return {};
  const auto strength = getStrategyRawStrength(strategy) + row["upgradeStep"].n();
  const auto next = table[std::to_string(strength)];  // the same for all strategies
  if (strength > getStrategyMaxStrength(strategy) || !next.exists()) return {};
  Step step{.material = next["upgradeMaterial"].n(),
            .civilizationRes = next["upgradeCivRes"].n(),
            .seconds = next["upgradeTime"].n()};
  const auto playerInfo = i->d->db["playerInfo"];
  step.materialCheck = playerInfo["material"]["curPoints"].n() >= step.material;
  step.civilizationResCheck = playerInfo["civilizationRes"]["curPoints"].n() >= step.civilizationRes;
  return step;
}

bool Research::upgradeStrategy(std::string_view strategy) {
  const auto step = getStrategyUpgrade(strategy);
  if (!step || !step->isPossible() || !checkStrategyUpgradeVacancy()) return false;
  i->resources->decMaterial(step->material);
  i->resources->decCivilizationRes(step->civilizationRes);
  auto record = own(strategy);
  record.SetField("upgrading", true);
  record.SetField("upgradeUntil", i->d->serverTime + step->seconds * secondMs);
  const auto event = "UpgradeStrategy" + std::string(strategy);
  i->analysis->analysisEvent(event, "Upgrade", "Material", step->material);
  i->analysis->analysisEvent(event, "Upgrade", "CivRes", step->civilizationRes);
  i->sync->setStrategy();
  return true;
}

bool Research::finishStrategyUpgrading(std::string_view strategy) {
  if (!isStrategyUpgrading(strategy)) return false;
  const auto step = i->d->db["Strategies"][strategy]["upgradeStep"].n();
  auto record = own(strategy);
  record.SetField("upgrading", false);
  record.SetField("upgradeUntil", 0);
  record["raw"].IncNumber(step);
  i->bm->refresh();  // computes the strength that counts in battles
  i->sync->setStrategy();
  return true;
}

void Research::gemRequestFinishStrategyUpgrading(std::string_view strategy) {
  const std::string name(strategy);
  i->gemOffers->offer({.event = "gemFinishStrategyUpgrading",
                       .text = text("GemRequestStrategy"),
                       .price = i->gemOffers->calcTimeToGem(getStrategyUpgradeCountdown(name)),
                       .isWanted = [=, this] { return isStrategyUpgrading(name); },
                       .grant = [=, this] { finishStrategyUpgrading(name); },
                       .subject = name});
}

bool Research::isStrategyUpgrading(std::string_view strategy) const {
  const auto record = own(strategy);
  return record.exists() && record["upgrading"].b();
}

int64_t Research::getStrategyUpgradeCountdown(std::string_view strategy) const {
  if (!isStrategyUpgrading(strategy)) return 0;
  return std::max<int64_t>(0, own(strategy)["upgradeUntil"].n() - i->d->serverTime);
}

float Research::getStrategyUpgradeProcess(std::string_view strategy) const {
  const auto step = getStrategyUpgrade(strategy);
  if (!isStrategyUpgrading(strategy) || !step || step->seconds == 0) return 1;
  return 1 - float(getStrategyUpgradeCountdown(strategy)) / float(step->seconds * secondMs);
}

std::string Research::getStrategyUpgradingIndex() const {
  std::string last;
  for (const auto& [name, record] : i->d->db["strategies"])
    if (record["upgrading"].b(false)) last = name;
  return last;
}

Research::MagicEnd Research::magicEndOf(int64_t magic) const {
  const auto db = i->d->db, playerInfo = db["playerInfo"];
  if (magic <= byDay) return {playerInfo["timeSand"], "doubleUntil"};
  if (magic == goldenEra) return {playerInfo["goldenEra"], "timeUntil"};
  return {db["buff"][magicName(magic)], "until"};
}

int64_t Research::getMagicCountdown(std::string_view scroll) const {
  const auto number = magicNumber(scroll);
  if (number == 0) return 0;
  const auto [record, end] = magicEndOf(number);
  return std::max<int64_t>(0, record[end].n(0) - i->d->serverTime);
}

bool Research::checkMagicGemCost() const { return i->d->db["playerInfo"]["gem"].n() >= magicGemCost; }

// Pays before it changes anything. Magic that is active already lasts longer.
Research::MagicResult Research::useMagic(std::string_view scroll) {
  const auto number = magicNumber(scroll);
  if (number == 0) return {};
  if (number == byNight && dayOrNight()) return {false, text("MagicOnlyByNight")};
  if (number == byDay && !dayOrNight()) return {false, text("MagicOnlyByDay")};
  const bool isSkill = number >= firstSkill, isLonger = isSkill && getMagicCountdown(scroll) > 0;
  auto [record, end] = magicEndOf(number);
  const auto until = std::max(i->d->serverTime, record[end].n(0)) + magicDuration;
  if (!i->resources->decGem(magicGemCost)) return {};
  record.SetField(end, until);
  if (isSkill) {
    record.SetField("valid", 1);
    i->sync->setBuff();
  }
  i->d->syncLocalDB();
  return {true, text(magicName(number) + (isLonger ? "Longer" : "Works"))};
}

bool Research::dayOrNight() const {
  const auto location = i->d->db["playerInfo"]["location"];
  const float hour = engine::device().hour();
  if (!location["allowLocation"].b(false)) return hour >= 6 && hour <= 18;
  return hour >= float(location["sunRise"].n()) && hour <= float(location["sunSet"].n());
}

void Research::sunInfo(float latitude, float longitude) {
  const auto [sunRise, sunSet] = getDaylight(latitude, i->d->serverTime);
  i->d->db["playerInfo"].SetField("location", XSONObject::obj({{"allowLocation", true},
                                                               {"latitude", truncated(latitude)},
                                                               {"longitude", truncated(longitude)},
                                                               {"sunRise", truncated(sunRise)},
                                                               {"sunSet", truncated(sunSet)}}));
}

void Research::frame() {
  const auto now = i->d->serverTime;
  for (const auto& [name, record] : i->d->db["strategies"])
    if (record["upgrading"].b(false) && record["upgradeUntil"].n(0) <= now) finishStrategyUpgrading(name);
  for (const auto skill : skillNames) {
    auto record = i->d->db["buff"][skill];
    if (record["valid"].n() != 1 || record["until"].n() >= now) continue;
    record.SetField("valid", 0);
    i->sync->setBuff();
  }
}

}  // namespace game
