#include "battle/army.h"

#include "data/numbers.h"

namespace game {
namespace {

using enum UnitAttribute;

constexpr int64_t maxSummand = std::numeric_limits<int64_t>::max() / int64_t(unitTypes.size() + 1);

// Reads a number of a record. Records come from other players, so it is clamped: not negative, and not too
// large to be summed up.
int64_t amount(const XSONObject& node) {
  return std::clamp<int64_t>(node.n(), 0, std::numeric_limits<int32_t>::max());
}

// `x` / (`x` + 100): grows with `x` and stays below 1.
float share(int64_t x) { return float(x) / (float(x) + 100); }
int percent(float fraction) { return int(rounded(fraction * 100)); }

// A member of an entry of the section; 0 when the entry or its member is missing.
int64_t numberOf(const XSONObject& section, std::string_view entry, std::string_view member) {
  if (!section.exists()) return 0;
  const auto found = section[entry];
  return found.exists() ? found[member].n(0) : 0;
}

}  // namespace

int64_t priceOnUnlocking(int64_t atk, int64_t health) { return rounded(float(atk) + float(health) / 2.76f); }

int64_t calculatePrice(int64_t atk, int64_t health) {
  const auto price = priceOnUnlocking(atk, health);
  return price <= 100 ? price : price < 1000 ? price / 10 * 10 : price / 100 * 100;
}

int64_t calcTrainTime(int64_t price) {
  return rounded(std::pow(double(price), double(0.556f)) * double(2.3f));
}

void updateUnitPrice(const XSONObject& units) {
  for (UnitType type : unitTypes) {
    auto unit = units[nameOf(type)];
    unit.SetField("price", calculatePrice(unit["atk"].n(), unit["health"].n()));
  }
}

void updateUnitTrainTime(const XSONObject& units) {
  for (UnitType type : unitTypes) {
    const auto unit = units[nameOf(type)];
    unit["trainTime"].SetNumber(calcTrainTime(unit["price"].n()));
  }
}

void unlockUnit(XSONObject own, const XSONObject& unit) {
  const auto phase = unit["unitPhase"].n();
  const auto atk = own["atk"].n() + unit["atk"].n(), health = own["health"].n() + unit["health"].n();
  const auto price = priceOnUnlocking(atk, health);
  own.SetField("unitPhase", phase);
  own.SetField("currentPower", 0);
  own.SetField("currentPowerPercent", 0);
  own.SetField("star", 1);
  own.SetField("atk", atk);
  own.SetField("health", health);
  own.SetField("price", price);
  own.SetField("trainTime", calcTrainTime(price));
}

bool hasSoldiers(const XSONObject& units) {
  const auto stands = [&](std::string_view army) { return numberOf(units, army, "own") > 0; };
  return stands("broArmy") || std::ranges::any_of(unitTypeNames, stands);
}

void subtractLosses(XSONObject units, const XSONObject& lost, const XSONObject& lent) {
  const auto lower = [](XSONObject count, int64_t by) {
    count.SetNumber(std::max<int64_t>(0, count.n() - by));
  };
  if (lost.exists())
    for (UnitType type : unitTypes) lower(units[nameOf(type)]["own"], lost[nameOf(type)].n(0));
  auto army = units["broArmy"];
  if (!lent.exists() || lent.Count() == 0 || !army.exists() || !army.HasField("own")) return;
  lower(army["own"], lent[0].n(0));
  if (army["own"].n() == 0) units.SetField("broArmy", XSONObject::obj());
}

int64_t calcArmyValue(const XSONObject& record) {
  const auto units = record["units"];
  int64_t sum = 0;
  if (units.exists())
    for (UnitType type : unitTypes) {
      const auto unit = units[nameOf(type)];
      sum += std::min(amount(unit["own"]) * calculatePrice(amount(unit["atk"]), amount(unit["health"])),
                      maxSummand);
    }
  return sum;
}

int getUnitItemBuff(const XSONObject& buff, const XSONObject& gameSettings, int64_t now, UnitType type,
                    std::string_view what) {
  const auto named = [&](std::string_view scope, std::string_view days) {
    return std::string(scope).append(what).append(days);
  };
  if (!buff.HasField(named("all", "1Day"))) return 0;  // a record from before there were such items
  int sum = 0;
  for (std::string_view scope : {std::string_view("all"), nameOf(type)})
    for (std::string_view days : {"7Day", "1Day"}) {
      const auto item = named(scope, days);
      const auto until = buff[item];
      if (until.exists() && until.n() >= now) sum += int(gameSettings["itemControl"][item]["buffEffect"].n());
    }
  return sum;
}

int64_t Legion::worth(int64_t units) const { return std::min(units * price, maxSummand); }

Army::Army() { buffs.fill(1); }

Army::Army(const XSONObject& record, const XSONObject& gameSettings, int64_t now) : Army() {
  if (const auto info = record["playerInfo"]; info.exists()) username = info["username"].str("");
  const auto plans = record["strategies"], buff = record["buff"];
  for (size_t k = 0; k < strategyNames.size(); ++k) {
    if (numberOf(plans, strategyNames.at(k), "valid") != 1) continue;
    const auto strength = float(std::max<int64_t>(numberOf(plans, strategyNames.at(k), "strength"), 0));
    strategyEffects.at(k) = percent(strength / (strength + 500));
  }
  if (!buff.exists()) return;
  for (size_t k = 0; k < skillNames.size(); ++k)
    activeSkills.at(k) =
        numberOf(buff, skillNames.at(k), "valid") == 1 && buff[skillNames.at(k)]["until"].n(now) >= now;
  for (UnitType type : unitTypes) {
    atkBuffs[type] = float(getUnitItemBuff(buff, gameSettings, now, type, "Atk")) / 100;
    healthBuffs[type] = float(getUnitItemBuff(buff, gameSettings, now, type, "Health")) / 100;
  }
}

void Army::buildLegions(const XSONObject& units, const XSONObject& gameSettings, float strength,
                        bool withBorrowed) {
  const auto constants = gameSettings["constControl"];
  const float armorMax = float(constants["ARMOR_EFFECT_MAX"].n(0)) / 100;
  const auto fighting = [&](const XSONObject& unit) {
    return rounded(strength * float(amount(unit["own"])));
  };
  legionCount_ = 0;
  for (UnitType type : unitTypes) {
    const auto unit = units[nameOf(type)];
    addLegion(unit, type, strength < 1 ? fighting(unit) : amount(unit["own"]), false, armorMax);
  }
  const auto lent = units["broArmy"];
  if (withBorrowed && lent.exists() && lent["own"].exists())
    if (const auto type = unitTypeNamed(lent["unitType"].str()))
      addLegion(lent, *type, strength < 1 ? fighting(lent) : amount(lent["own"]), true, armorMax);
  summarizeArmy(constants["VALID_RATIO_BASE"].n(0));
}

void Army::addLegion(const XSONObject& unit, UnitType type, int64_t own, bool borrowed, float armorMax) {
  if (own < 1) return;
  const auto buffed = [&](UnitAttribute attribute, float extra = 0) {
    return std::clamp<int64_t>(rounded(float(amount(unit[nameOf(attribute)])) * (extra + buffs[attribute])),
                               0, std::numeric_limits<int32_t>::max());
  };
  const auto highest = [&](UnitAttribute attribute) { return percent(share(buffed(attribute))); };

  Legion& legion = places_[legionCount_++] = Legion{};
  legion.unitType = type;
  legion.borrowed = borrowed;
  legion.phase = unit["unitPhase"].n();
  legion.num = legion.current = own;
  legion.atk = buffed(atk, atkBuffs[type]);
  legion.health = std::max<int64_t>(buffed(health, healthBuffs[type]), 1);
  legion.price = calculatePrice(amount(unit["atk"]), amount(unit["health"]));
  const auto worn = float(buffed(armor));
  legion.armorEffect = percent(1 - armorMax * worn / (worn + 100));
  legion.atkAccuracyEffect = highest(atkAccuracy);
  legion.atkSplashMax = highest(atkSplash);
  legion.atkCriticalOddMin = percent(1 - share(buffed(atkCriticalOdd)));
  legion.atkCriticalTimesMax = buffed(atkCriticalTimes);
  legion.missEffect = highest(miss);
  legion.moraleMax = highest(morale);
  legion.rageMax = highest(rage);
  legion.unitedMax = highest(united);
  legion.atkSpeedMax = buffed(atkSpeed);
  const auto speed = float(std::max<int64_t>(legion.atkSpeedMax, 100));
  legion.secondStrike = std::min(int(truncated(speed / (speed + 1000) * 100)), 55);
}

void Army::summarizeArmy(int64_t ratioBase) {
  int64_t totalAtk = 0, totalHealth = 0;
  float sumAccuracy = 0;
  for (const Legion& legion : legions()) {
    totalAtk += std::min(legion.num * legion.atk, maxSummand);
    totalHealth += std::min(legion.num * legion.health, maxSummand);
    sumAccuracy += float(legion.atkAccuracyEffect);
  }
  const float avgAccuracy = sumAccuracy / 100 / float(legionCount_);
  const float ratio = float(totalHealth) / (avgAccuracy * float(totalAtk)) * 0.39f / float(ratioBase);
  validRatio = totalAtk > 0 && std::isfinite(ratio) ? ratio : 0.1f;
}

int64_t Army::value() const {
  int64_t sum = 0;
  for (const Legion& legion : legions()) sum += legion.worth(legion.num);
  return sum;
}

int64_t Army::lostValue() const {
  int64_t sum = 0;
  for (const Legion& legion : legions()) sum += legion.worth(legion.totalLost);
  return sum;
}

float Army::lostPercentage() const {
  const int64_t all = value();
  return all == 0 ? 1 : float(lostValue()) / float(all);
}

}  // namespace game
