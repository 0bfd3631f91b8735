#pragma once

#include <span>
#include <string>

#include "data/strategies.h"
#include "data/unit_types.h"

namespace game {

// Units of one kind that fight side by side.
struct Legion {
  UnitType unitType{};
  bool borrowed = false;  // lent by the owner's brotherhood
  int64_t phase = 0;
  int64_t num = 0, current = 0, totalLost = 0;
  int64_t atk = 0, health = 1, price = 0;  // of one unit

  int64_t worth(int64_t units) const;

  // Chances and highest bonuses, in percent.
  int armorEffect = 100;  // the percentage of damage that gets through the armour
  int atkAccuracyEffect = 0, atkSplashMax = 0, atkCriticalOddMin = 100, missEffect = 0;
  int moraleMax = 0, rageMax = 0, unitedMax = 0, secondStrike = 0;
  int64_t atkSpeedMax = 0, atkCriticalTimesMax = 0;

  // The random results of the current turn.
  int64_t turnCurrent = 0;
  int turnAtkTimes = 1;
  float turnForce = 1;
  bool turnMiss = true;  // despite its name, true when hits on this legion land
  int turnReflect = 0, turnRequiem = 0;
  int64_t turnDamage = 0;  // not turned into losses yet; the rest is kept for the next turn
};

// What a strategy or skill changes: an attribute of the army that uses it, or of the opponent's.
enum class Side : uint8_t { own, opponent };
template <class Cause>
struct Influence {
  Cause cause;
  Side side;
  UnitAttribute attribute;
  int sign;
};

inline constexpr Influence<Strategy> strategyInfluences[] = {
    {Strategy::waterBait, Side::own, UnitAttribute::morale, +1},
    {Strategy::waterFlank, Side::opponent, UnitAttribute::morale, -1},
    {Strategy::fireHumanwave, Side::own, UnitAttribute::united, +1},
    {Strategy::fireStorm, Side::opponent, UnitAttribute::united, -1},
    {Strategy::windBlitz, Side::own, UnitAttribute::atkSpeed, +1},
    {Strategy::windMiss, Side::own, UnitAttribute::miss, +1},
    {Strategy::airDeception, Side::own, UnitAttribute::atk, +1},
    {Strategy::airDistraction, Side::opponent, UnitAttribute::atk, -1},
    {Strategy::earthAmbush, Side::opponent, UnitAttribute::armor, -1},
    {Strategy::earthCover, Side::own, UnitAttribute::armor, +1},
};

// The other four skills have code of their own, in `applyBattleBuffs` and battle.cpp.
inline constexpr Influence<Skill> skillInfluences[] = {
    {Skill::earthShake, Side::own, UnitAttribute::atkSplash, +1},
    {Skill::intrepidAssault, Side::own, UnitAttribute::atkCriticalOdd, +1},
    {Skill::agileRage, Side::own, UnitAttribute::atkSpeed, +1},
    {Skill::battleTrance, Side::own, UnitAttribute::atkAccuracy, +1},
    {Skill::warofGod, Side::own, UnitAttribute::atk, +1},
    {Skill::fanaticsArmor, Side::own, UnitAttribute::armor, +1},
    {Skill::winterComing, Side::opponent, UnitAttribute::atkSpeed, -1},
    {Skill::fogofWar, Side::opponent, UnitAttribute::atkAccuracy, -1},
    {Skill::primalRoar, Side::opponent, UnitAttribute::atk, -1},
    {Skill::shadowofFear, Side::opponent, UnitAttribute::armor, -1},
};

// One side of a battle: what the player has researched and activated, and the legions that fight.
struct Army {
  Army();
  // Reads strategies, skills and unit items; computer players may have none.
  Army(const XSONObject& record, const XSONObject& gameSettings, int64_t now);

  // Makes the legions with the present `buffs`; `strength` is the fraction of the units that fights.
  void buildLegions(const XSONObject& units, const XSONObject& gameSettings, float strength,
                    bool withBorrowed);

  std::span<Legion> legions() { return {places_.data(), legionCount_}; }
  std::span<const Legion> legions() const { return {places_.data(), legionCount_}; }

  int64_t value() const;
  int64_t lostValue() const;
  float lostPercentage() const;  // a fraction; an army without value has lost everything

  std::string username;
  PerUnitAttribute<float> buffs;                 // multipliers for all legions
  PerUnitType<float> atkBuffs{}, healthBuffs{};  // added to `buffs` for one unit type
  PerStrategy<int> strategyEffects{};            // in percent; 0 when not in force
  PerSkill<bool> activeSkills{};
  // The attacker's ratio is the factor for the damage of both sides, so that battles of all sizes last alike.
  // Extra rounds don't use it.
  float validRatio = 0.1f;

 private:
  void addLegion(const XSONObject& unit, UnitType type, int64_t own, bool borrowed, float armorMax);
  void summarizeArmy(int64_t ratioBase);

  std::array<Legion, unitTypes.size() + 1> places_;
  size_t legionCount_ = 0;
};

// The price of one unit in money, from its attack and health. It is exact when a barrack unlocks the unit;
// later calculations round it down to tens or hundreds.
int64_t priceOnUnlocking(int64_t atk, int64_t health);
int64_t calculatePrice(int64_t atk, int64_t health);
// The time sand that training one unit takes, from its price in money.
int64_t calcTrainTime(int64_t price);

// Update all unit types of a section "units". The training times follow from the prices, so prices come
// first.
void updateUnitPrice(const XSONObject& units);
void updateUnitTrainTime(const XSONObject& units);

// Called when a barrack reaches the level that unlocks `unit`, a row of the table "Units". `own`, the
// player's record of its unit type, gets its phase, and its attack and health on top.
void unlockUnit(XSONObject own, const XSONObject& unit);

bool hasSoldiers(const XSONObject& units);  // own soldiers, or lent ones

// Subtracts a battle's losses from a section "units": `lost` has those of the player by unit type, `lent` has
// as its only member those of the army lent by the brotherhood. Either may be missing.
void subtractLosses(XSONObject units, const XSONObject& lost, const XSONObject& lent);

// The money value of all own units of a player's record; 0 for one without units.
int64_t calcArmyValue(const XSONObject& record);

// The percent that running unit items add to a kind of unit; `what` is "Atk" or "Health".
int getUnitItemBuff(const XSONObject& buff, const XSONObject& gameSettings, int64_t now, UnitType type,
                    std::string_view what);

}  // namespace game
