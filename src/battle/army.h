#pragma once

#include <span>
#include <string>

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
  int armorEffect = 100;  // what gets through the armour
  int atkAccuracyEffect = 0, atkSplashMax = 0, atkCriticalOddMin = 100, missEffect = 0;
  int moraleMax = 0, rageMax = 0, unitedMax = 0, secondStrike = 0;
  int64_t atkSpeedMax = 0, atkCriticalTimesMax = 0;

  // What chance has made of them in this turn.
  int64_t turnCurrent = 0;
  int turnAtkTimes = 1;
  float turnForce = 1;
  bool turnMiss = true;  // hits land
  int turnReflect = 0, turnRequiem = 0;
  int64_t turnDamage = 0;  // not yet turned into losses; the rest stays for the next turn
};

// What a strategy or skill changes: an attribute of its owner's army or of the opponent's.
struct Influence {
  std::string_view name;
  enum Side : uint8_t { own, opponent } side;
  UnitAttribute attribute;
  int sign;
};

inline constexpr std::array<Influence, 10> strategies{{
    {"WaterBait", Influence::own, UnitAttribute::morale, +1},
    {"WaterFlank", Influence::opponent, UnitAttribute::morale, -1},
    {"FireHumanwave", Influence::own, UnitAttribute::united, +1},
    {"FireStorm", Influence::opponent, UnitAttribute::united, -1},
    {"WindBlitz", Influence::own, UnitAttribute::atkSpeed, +1},
    {"WindMiss", Influence::own, UnitAttribute::miss, +1},
    {"AirDeception", Influence::own, UnitAttribute::atk, +1},
    {"AirDistraction", Influence::opponent, UnitAttribute::atk, -1},
    {"EarthAmbush", Influence::opponent, UnitAttribute::armor, -1},
    {"EarthCover", Influence::own, UnitAttribute::armor, +1},
}};

inline constexpr std::array<Influence, 10> skills{{
    {"EarthShake", Influence::own, UnitAttribute::atkSplash, +1},
    {"IntrepidAssault", Influence::own, UnitAttribute::atkCriticalOdd, +1},
    {"AgileRage", Influence::own, UnitAttribute::atkSpeed, +1},
    {"BattleTrance", Influence::own, UnitAttribute::atkAccuracy, +1},
    {"WarofGod", Influence::own, UnitAttribute::atk, +1},
    {"FanaticsArmor", Influence::own, UnitAttribute::armor, +1},
    {"WinterComing", Influence::opponent, UnitAttribute::atkSpeed, -1},
    {"FogofWar", Influence::opponent, UnitAttribute::atkAccuracy, -1},
    {"PrimalRoar", Influence::opponent, UnitAttribute::atk, -1},
    {"ShadowofFear", Influence::opponent, UnitAttribute::armor, -1},
}};

// One side of a battle: what its player has researched and activated, and the legions that he brings.
struct Army {
  Army();
  // Reads strategies, skills and unit items; computer players may have none.
  Army(const XSONObject& record, const XSONObject& gameSettings, int64_t now);

  // Draws up the legions with the multipliers as they are by then; `strength` is the part of the units that
  // fights.
  void buildLegions(const XSONObject& units, const XSONObject& gameSettings, float strength,
                    bool withBorrowed);

  std::span<Legion> legions() { return {places_.data(), legionCount_}; }
  std::span<const Legion> legions() const { return {places_.data(), legionCount_}; }

  int64_t value() const;
  int64_t lostValue() const;
  float lostPercentage() const;  // a fraction; an army without value has lost everything

  std::string username;
  PerUnitAttribute<float> buffs;                         // multipliers for all
  PerUnitType<float> atkBuffs{}, healthBuffs{};          // added to them for one kind
  std::array<int, strategies.size()> strategyEffects{};  // in percent; 0 when not in force
  std::array<bool, skills.size()> activeSkills{};
  bool lunaBlessing = false, sonofSun = false, vengefulSpirit = false, requiemofSouls = false;
  float validRatio = 0.1f;  // how hard a strike of this army counts, so that battles of all sizes last alike

 private:
  void addLegion(const XSONObject& unit, UnitType type, int64_t own, bool borrowed, float armorMax);
  void summarizeArmy(int64_t ratioBase);

  std::array<Legion, unitTypes.size() + 1> places_;
  size_t legionCount_ = 0;
};

// The money value of one unit.
int64_t calculatePrice(int64_t atk, int64_t health);

// The money value of all own units of a player's record; 0 for one without units.
int64_t calcArmyValue(const XSONObject& record);

// The percent that running unit items add to a kind of unit; `what` is "Atk" or "Health".
int getUnitItemBuff(const XSONObject& buff, const XSONObject& gameSettings, int64_t now, UnitType type,
                    std::string_view what);

}  // namespace game
