#include "battle/battle.h"

#include "data/numbers.h"
#include "engine/log.h"

namespace game {
namespace {

using enum UnitType;

constexpr int mostExtraRounds = 300;
constexpr int64_t mostDamage = int64_t(1) << 56;  // of one strike, so that the sum of a turn cannot overflow

struct Target {
  UnitType type;
  int weight;
  float multiplier = 1;
};

// Which unit types the units of one type and phase strike, and with which weights.
struct Targets {
  UnitType striker;
  int fromPhase, toPhase;
  std::array<Target, 6> entries;
  int count;
};

constexpr int anyPhase = std::numeric_limits<int>::max();

template <size_t count>
constexpr Targets targets(UnitType striker, int fromPhase, int toPhase, const Target (&entries)[count]) {
  Targets row{striker, fromPhase, toPhase, {}, int(count)};
  std::copy(std::begin(entries), std::end(entries), row.entries.begin());
  return row;
}

constexpr std::array targetTable{
    targets(lightInfantry, -anyPhase, 5, {{heavyInfantry, 5}, {cavalry, 4}, {lightInfantry, 1}}),
    targets(lightInfantry, 6, anyPhase, {{heavyInfantry, 4}, {cavalry, 3}, {lightInfantry, 3}}),
    targets(heavyInfantry, -anyPhase, 2, {{heavyInfantry, 6}, {cavalry, 4}}),
    targets(heavyInfantry, 3, 4, {{heavyInfantry, 6}, {cavalry, 4, 1.6f}}),
    targets(heavyInfantry, 5, anyPhase, {{heavyInfantry, 4}, {cavalry, 3}, {lightInfantry, 3}}),
    targets(cavalry, 1, anyPhase, {{heavyInfantry, 5}, {cavalry, 4}, {lightInfantry, 1}}),
    targets(longRange, 1, 2, {{heavyInfantry, 3}, {cavalry, 1}, {lightInfantry, 3}, {longRange, 3}}),
    targets(longRange, 3, 3, {{heavyInfantry, 2}, {cavalry, 3, 1.5f}, {lightInfantry, 2}, {longRange, 3}}),
    targets(longRange, 4, 4, {{heavyInfantry, 1}, {cavalry, 3, 1.5f}, {airForce, 3, 1.5f}, {longRange, 3}}),
    targets(airForce, 1, 1,
            {{heavyInfantry, 2},
             {cavalry, 2, 1.3f},
             {lightInfantry, 2},
             {longRange, 2},
             {airForce, 1},
             {navy, 1}}),
    targets(airForce, 2, 2,
            {{heavyInfantry, 2},
             {cavalry, 2, 1.3f},
             {lightInfantry, 2},
             {longRange, 2},
             {airForce, 1, 1.3f},
             {navy, 1}}),
    targets(navy, 1, 1, {{heavyInfantry, 2}, {cavalry, 2}, {lightInfantry, 2}, {longRange, 1}, {navy, 3}}),
    targets(navy, 2, 2,
            {{heavyInfantry, 2},
             {cavalry, 2, 1.3f},
             {lightInfantry, 2},
             {longRange, 2},
             {airForce, 1, 1.3f},
             {navy, 1, 1.3f}}),
};

const Targets* targetsOf(const Legion& legion) {
  for (const Targets& row : targetTable)
    if (row.striker == legion.unitType && row.fromPhase <= legion.phase && legion.phase <= row.toPhase)
      return &row;
  return nullptr;
}

// The legions that a strike hits: those of one type, or all when `type` is empty; and the damage to each.
struct Hit {
  std::optional<UnitType> type;
  int64_t amount;
};

// How many legions of each type were alive when the turn began.
struct LegionCounts {
  explicit LegionCounts(const Army& army) {
    for (const Legion& legion : army.legions())
      if (legion.turnCurrent > 0) ++byType[legion.unitType], ++all;
  }
  PerUnitType<int> byType{};
  int all = 0;
};

Hit chooseTarget(const Targets& row, const LegionCounts& standing, int64_t damage, float dice) {
  int weights = 0;
  for (int k = 0; k < row.count; ++k) weights += row.entries[k].weight * standing.byType[row.entries[k].type];
  float threshold = 0;
  for (int k = 0; k < row.count && weights > 0; ++k) {
    const auto& [type, weight, multiplier] = row.entries[k];
    const int count = standing.byType[type];
    const float before = threshold;
    threshold += float(weight * count) / float(weights);
    if (count == 0 || (k > 0 && dice <= before) || (k + 1 < row.count && dice > threshold)) continue;
    return {type, multiplier == 1 ? damage / count : truncated(float(damage) * multiplier / float(count))};
  }
  return {std::nullopt, damage / standing.all};
}

int64_t damageThroughArmour(const Legion& legion, int64_t amount) {
  if (!legion.turnMiss) return 0;
  return std::min(truncated(float(amount) * (float(legion.armorEffect) / 100)), mostDamage);
}

// Applies a strike. Returns the damage that the hit legions reflect to the striker.
int64_t takeDamage(Army& army, Hit hit) {
  int64_t reflected = 0;
  for (Legion& legion : army.legions()) {
    if (legion.turnCurrent <= 0 || (hit.type && legion.unitType != *hit.type)) continue;
    const int64_t real = damageThroughArmour(legion, hit.amount);
    legion.turnDamage += real;
    reflected += real * (legion.turnReflect + legion.turnRequiem);
  }
  return reflected;
}

void strike(Legion& legion, Army& target, const LegionCounts& standing, float valid, engine::Random& chance) {
  const float accuracy = float(legion.atkAccuracyEffect) / 100;
  const int64_t base = truncated(accuracy * ((valid * float(legion.turnCurrent)) * float(legion.atk)));
  const int64_t damage = std::min(truncated(float(base) * legion.turnForce), mostDamage);
  const auto dice = float(chance.fraction());
  const Targets* row = targetsOf(legion);
  if (!row) return;
  const int64_t reflected = takeDamage(target, chooseTarget(*row, standing, damage, dice));
  legion.turnDamage += damageThroughArmour(legion, reflected);
}

void rollTurnStats(Army& army, engine::Random& chance) {
  const auto bonus = [&](int highest) {
    const int64_t drawn = chance.whole(0, 100);
    return highest < drawn ? 0 : float(drawn) / 100;
  };
  for (Legion& legion : army.legions()) {
    legion.turnCurrent = legion.current;
    legion.turnAtkTimes = chance.whole(1, 100) > legion.secondStrike ? 1 : 2;
    const bool critical = chance.whole(0, 100) >= legion.atkCriticalOddMin;
    const auto criticalTimes = float(chance.fraction() * double(legion.atkCriticalTimesMax) / 100 + 1);
    legion.turnForce = critical ? criticalTimes + 1 : 1;
    for (int highest : {legion.atkSplashMax, legion.moraleMax, legion.rageMax, legion.unitedMax})
      legion.turnForce += bonus(highest);
  }
}

void rollDefenceStats(Army& army, engine::Random& chance) {
  const auto returned = [&] { return chance.whole(0, 100) < 31 ? 1 : 0; };
  for (Legion& legion : army.legions()) legion.turnMiss = chance.whole(0, 100) > legion.missEffect;
  if (army.activeSkills[Skill::vengefulSpirit])
    for (Legion& legion : army.legions()) legion.turnReflect = returned();
  if (army.activeSkills[Skill::requiemofSouls])
    for (Legion& legion : army.legions()) legion.turnRequiem = returned();
}

void settleTurnDamage(Army& army) {
  for (Legion& legion : army.legions()) {
    if (legion.turnDamage <= legion.health) continue;
    const int64_t killed = legion.turnDamage / legion.health;
    legion.turnDamage = killed > legion.current ? 0 : legion.turnDamage % legion.health;
    legion.totalLost += std::min(killed, legion.current);
    legion.current -= std::min(killed, legion.current);
  }
}

void logArmyBuffs(const Army& army) {
  const auto log = [&](std::string_view name, const char* what, float value) {
    engine::log().info("battle: bonuses of " + army.username + " " + std::string(name) + what + " " +
                       std::to_string(value));
  };
  for (size_t k = 0; k < unitAttributeNames.size(); ++k)
    log(nameOf(UnitAttribute(k)), "Buff", army.buffs[UnitAttribute(k)]);
  for (UnitType type : unitTypes) {
    log(nameOf(type), "HealthBuff", army.healthBuffs[type]);
    log(nameOf(type), "AtkBuff", army.atkBuffs[type]);
  }
}

}  // namespace

Battle::Battle(BattleTerms terms, engine::Random& chance)
    : terms_(std::move(terms)),
      chance_(chance),
      attacker_(terms_.attacker, terms_.gameSettings, terms_.now),
      defender_(terms_.defender, terms_.gameSettings, terms_.now) {
  applyBattleBuffs(attacker_, defender_, terms_.bonuses);
  if (terms_.isLogged)
    for (const Army* army : {&attacker_, &defender_}) logArmyBuffs(*army);
  attacker_.buildLegions(terms_.attacker["units"], terms_.gameSettings, 1, terms_.borrowedFight);
  float strength = 1;
  if (const auto info = terms_.defender["playerInfo"]; info.exists())
    strength = std::max(1 - float(info["militaryReduce"].n(0)) / 100, 0.1f);
  defender_.buildLegions(terms_.defender["units"], terms_.gameSettings, strength, terms_.borrowedFight);
  valid_ = attacker_.validRatio;
}

void Battle::runBattleRounds() {
  const auto control = terms_.gameSettings["pvpControl"];
  oppDoomed_ = false;
  round_ = 0;
  for (int64_t left = control["battleRounds"].n(); left > 0; --left)
    if (!playRound(round_ % 2 == 0, "ROUND ", round_ + 1)) return;
  const float least =
      float(control[terms_.mode == "expedition" ? "expeditionExtraRoundMin" : "extraRoundMin"].n()) / 100;
  for (int extra = 1; extra <= mostExtraRounds && attacker_.lostPercentage() < least; ++extra) {
    valid_ = 1;
    if (!playRound(extra % 2 == 1, "ExtraRound ", extra)) return;
  }
}

// False when the battle had ended already.
bool Battle::playRound(bool attackersTurn, std::string_view title, int number) {
  Army& striker = attackersTurn ? attacker_ : defender_;
  Army& target = attackersTurn ? defender_ : attacker_;
  if (terms_.isLogged)
    engine::log().info(std::string(title) + std::to_string(number) +
                       (oppDoomed_ ? " is not fought: nobody is left"
                                   : " " + striker.username + " attack " + target.username));
  if (oppDoomed_) return false;
  ++round_;
  resolveAttack(striker, target);
  return true;
}

// The order of the random draws decides about the result of a seed, so unused draws must stay, too.
void Battle::resolveAttack(Army& striker, Army& target) {
  chance_.fraction();
  for (Army* army : {&striker, &target}) rollTurnStats(*army, chance_);
  for (Army* army : {&striker, &target}) rollDefenceStats(*army, chance_);
  const LegionCounts standing(target);
  oppDoomed_ |= standing.all == 0;
  for (Legion& legion : striker.legions()) {
    if (standing.all == 0 || legion.turnCurrent == 0 || chance_.whole(0, 100) > legion.atkSpeedMax) continue;
    for (int times = legion.turnAtkTimes; times > 0; --times)
      strike(legion, target, standing, valid_, chance_);
  }
  settleTurnDamage(target);
  settleTurnDamage(striker);
}

int Battle::stars() const {
  const auto control = terms_.gameSettings["pvpControl"];
  const float lost = defender_.lostPercentage();
  int stars = 0;
  for (const char* rate : {"s1Rate", "s2Rate", "s3Rate"}) {
    if (lost < float(control[rate].n()) / 100) break;
    ++stars;
  }
  return stars;
}

}  // namespace game
