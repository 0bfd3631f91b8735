#include <gtest/gtest.h>

#include <set>

#include "tests/battle/armies.h"

using namespace game;

namespace {

using enum UnitType;

using Lost = std::vector<int64_t>;

Lost lostBy(const Army& army) {
  Lost lost;
  for (const Legion& legion : army.legions()) lost.push_back(legion.totalLost);
  return lost;
}

XSONObject withStrategies(XSONObject record, std::initializer_list<std::pair<const char*, int>> strengths) {
  auto strategies = XSONObject::obj();
  for (auto [name, strength] : strengths)
    strategies.SetField(name, XSONObject::obj({{"strength", strength}, {"valid", 1}}));
  record.SetField("strategies", strategies);
  return record;
}

// With this seed no unit dodges or strikes twice: the losses follow from the units' values alone.
constexpr uint64_t evenLuck = 7;

struct Worked {
  std::string mode;
  XSONObject attacker, defender;
  BattleBonuses bonuses;
  Lost attackerLost, defenderLost;
  int rounds;
};

const BattleBonuses healthyCavalry = [] {
  BattleBonuses bonuses;
  bonuses.cityHealth[cavalry] = 10;
  return bonuses;
}();

const std::vector<Worked>& worked() {
  static const std::vector<Worked> cases{
      // The attacker's damage is scaled by 0.26: 656 a strike, of which 62 % pass the armour.
      {"normal",
       record("A", {{lightInfantry, 100, 50, 101}}),
       record("D", {{heavyInfantry, 100, 40, 200, 1, {{UnitAttribute::armor, 100}}}}),
       {},
       {10},
       {3},
       4},
      // Attack 100 + 50 % - 38 %, health 300 + 10 %, armour 100 + 50 %.
      {"target",
       withStrategies(record("A", {{cavalry, 201, 100, 300, 1, {{UnitAttribute::armor, 100}}}}),
                      {{"AirDeception", 500}, {"EarthCover", 500}}),
       withStrategies(record("D", {{heavyInfantry, 100, 100, 150}}), {{"AirDistraction", 300}}),
       healthyCavalry,
       {3},
       {57},
       4},
      // Pikemen do 1.6 times the damage to cavalry.
      {"arena",
       record("A", {{heavyInfantry, 100, 50, 121, 3}}),
       record("D", {{cavalry, 60, 90, 300}}),
       {},
       {12},
       {8},
       4},
      // Archers target neither planes nor ships, so each of the two gets half of the damage.
      {"campaign",
       record("A", {{lightInfantry, 500, 20, 61}}),
       record("D", {{airForce, 20, 110, 150}, {navy, 30, 70, 200}}),
       {},
       {18},
       {13, 9},
       4},
      // No defender is left after the first strike; the third round finds no target and ends the battle.
      {"broWar",
       record("A", {{lightInfantry, 999, 20, 61}}),
       record("D", {{heavyInfantry, 5, 20, 100}}),
       {},
       {0},
       {5},
       3},
      // Extra rounds, with unscaled damage, until the attacker has lost 30 %.
      {"expedition",
       record("A", {{lightInfantry, 100, 50, 101}}),
       record("D", {{heavyInfantry, 100, 40, 200, 1, {{UnitAttribute::armor, 100}}}}),
       {},
       {44},
       {16},
       8},
      // Neither side can harm the other: the battle ends after the highest number of rounds.
      {"expedition", record("A", {{navy, 10, 0, 100}}), record("D", {{navy, 10, 0, 100}}), {}, {0}, {0}, 304},
  };
  return cases;
}

}  // namespace

TEST(Battle, ResultsMatchThoseWorkedOutByHand) {
  for (const Worked& c : worked()) {
    engine::Random chance(evenLuck);
    Battle battle({.attacker = c.attacker,
                   .defender = c.defender,
                   .gameSettings = plainSettings(),
                   .mode = c.mode,
                   .bonuses = c.bonuses},
                  chance);
    battle.runBattleRounds();
    EXPECT_EQ(lostBy(battle.attacker()), c.attackerLost) << c.mode;
    EXPECT_EQ(lostBy(battle.defender()), c.defenderLost) << c.mode;
    EXPECT_EQ(battle.round(), c.rounds) << c.mode;
  }
}

// The random draws have a fixed order, so that client and server calculate the same battle. Units have a
// health of 1, so that the losses show the damage.
TEST(Battle, RandomNumbersAreDrawnInAFixedOrder) {
  using enum UnitAttribute;
  auto settings = plainSettings();
  settings["pvpControl"].SetField("battleRounds", 1);
  const auto attacker = record("A", {{lightInfantry,
                                      100000,
                                      1,
                                      1,
                                      1,
                                      {{atkSpeed, 1000},
                                       {atkSplash, 100},
                                       {atkCriticalOdd, 100},
                                       {atkCriticalTimes, 50},
                                       {morale, 300},
                                       {rage, 25},
                                       {miss, 25}}}});
  auto defender = record("D", {{cavalry, 1000000, 1, 1, 1, {{armor, 100}, {miss, 100}}}});
  defender.SetField("buff",
                    XSONObject::Parse(R"({"VengefulSpirit": {"valid": 1}, "RequiemofSouls": {"valid": 1}})"));

  std::set<int64_t> seen;
  for (uint64_t seed = 1; seed <= 200; ++seed) {
    engine::Random chance(seed), twin(seed);
    Battle battle({.attacker = attacker, .defender = defender, .gameSettings = settings, .mode = "normal"},
                  chance);
    battle.runBattleRounds();

    const auto percent = [&] { return int(twin.whole(0, 100)); };
    twin.fraction();
    const int strikes = twin.whole(1, 100) > 50 ? 1 : 2;
    const bool critical = percent() >= 50;
    const auto times = float(twin.fraction() * 50 / 100 + 1);
    float force = critical ? times + 1 : 1;
    for (int most : {50, 75, 20, 0})
      if (const int drawn = percent(); drawn <= most) force += float(drawn) / 100;
    for (int k = 0; k < 7; ++k) k == 2 ? void(twin.fraction()) : void(percent());  // the defender's strikes
    const bool attackerHit = percent() > 20, defenderHit = percent() > 50;
    const int returned = (percent() < 31) + (percent() < 31);
    const auto damage = int64_t(6500 * force), real = defenderHit ? int64_t(float(damage) * 0.62f) : 0;
    const int64_t returnedDamage = attackerHit ? strikes * returned * real : 0;

    EXPECT_NEAR(lostBy(battle.defender())[0], strikes * real, 2) << seed;
    EXPECT_NEAR(lostBy(battle.attacker())[0], returnedDamage, 4) << seed;
    seen.insert(strikes * 100 + critical * 50 + returned * 10 + defenderHit * 2 + attackerHit);
  }
  EXPECT_GT(seen.size(), 12u);  // the seeds gave many combinations of luck
}

TEST(Battle, BonusesAndTheirLowerLimits) {
  struct Case {
    const char *attacker, *defender;  // records' strategies and buff
    BattleBonuses bonuses;
    int64_t attackerAtk, defenderAtk;
    int attackerArmorEffect;
    int64_t attackerSpeed;
  };
  const char* none = "{}";
  const char* bothWeaken =
      R"({"strategies": {"AirDistraction": {"strength": 2000, "valid": 1}}, "buff": {"PrimalRoar": {"valid": 1}}})";
  const char* weakenedButBlessed = R"({"strategies": {"AirDistraction": {"strength": 2000, "valid": 1}},
    "buff": {"PrimalRoar": {"valid": 1}, "LunaBlessing": {"valid": 1}, "SonofSun": {"valid": 1}}})";
  BattleBonuses world{.worldWarMatch = 0.05f, .throneAtk = 0.1f}, cities;
  cities.cityAtk[cavalry] = 8;
  cities.equipmentAtk[cavalry] = 2;
  const std::vector<Case> cases{
      {none, none, {}, 100, 100, 62, 100},
      {none, R"({"buff": {"WinterComing": {"valid": 1}}})", {}, 100, 100, 62, 100},
      {R"({"buff": {"AgileRage": {"valid": 1, "until": 1000}}})", none, {}, 100, 100, 62, 130},
      {R"({"buff": {"AgileRage": {"valid": 1, "until": 999}}})", none, {}, 100, 100, 62, 100},  // expired
      {bothWeaken, bothWeaken, {}, 30, 30, 62, 100},
      {weakenedButBlessed, weakenedButBlessed, {}, 90, 30, 62, 100},  // blessings help the attacker only
      {none, none, world, 115, 115, 62, 100},
      {none,
       R"({"strategies": {"EarthAmbush": {"strength": 750, "valid": 1}}, "buff": {"ShadowofFear": {"valid": 1}}})",
       {},
       100,
       100,
       75,
       100},
      {none, R"({"strategies": {"AirDistraction": {"strength": 2000, "valid": 0}}})", {}, 100, 100, 62, 100},
      {R"({"units": {"cavalry": {"armor": 900}}})", none, {}, 100, 100, 32, 100},  // 32.5, rounded to even
      // Items that ran out at 999 no longer count; those that end now still do.
      {R"({"buff": {"allAtk1Day": 1000, "allAtk7Day": 999, "cavalryAtk1Day": 1001}})",
       R"({"buff": {"allAtk1Day": 0, "cavalryAtk1Day": 1001}})", cities, 125, 105, 62, 100},
      {R"({"buff": {"cavalryAtk1Day": 1001}})", none, {}, 100, 100, 62, 100},  // from an old version
  };
  for (const Case& c : cases) {
    const auto side = [](const char* extra) {
      auto made = record("", {{cavalry, 10, 100, 100, 1, {{UnitAttribute::armor, 100}}}});
      made.Merge(XSONObject::Parse(extra));
      return made;
    };
    engine::Random chance(1);
    const Battle battle({.attacker = side(c.attacker),
                         .defender = side(c.defender),
                         .gameSettings = plainSettings(),
                         .mode = "normal",
                         .now = 1000,
                         .bonuses = c.bonuses},
                        chance);
    const Legion &attacker = battle.attacker().legions()[0], &defender = battle.defender().legions()[0];
    EXPECT_EQ(attacker.atk, c.attackerAtk) << c.attacker << c.defender;
    EXPECT_EQ(defender.atk, c.defenderAtk) << c.attacker << c.defender;
    EXPECT_EQ(attacker.armorEffect, c.attackerArmorEffect) << c.attacker << c.defender;
    EXPECT_EQ(attacker.atkSpeedMax, c.attackerSpeed) << c.attacker << c.defender;
  }
}

// Thrones strengthen both sides, cities and equipment only the attacker.
TEST(Battle, BonusesOnHealth) {
  BattleBonuses bonuses{.throneHealth = 0.1f};
  bonuses.cityHealth[cavalry] = 8;
  bonuses.equipmentHealth[cavalry] = 2;
  const auto side = record("", {{cavalry, 10, 100, 100}});
  engine::Random chance(1);
  const Battle battle({.attacker = side,
                       .defender = side,
                       .gameSettings = plainSettings(),
                       .mode = "normal",
                       .bonuses = bonuses},
                      chance);
  EXPECT_EQ(battle.attacker().legions()[0].health, 120);
  EXPECT_EQ(battle.defender().legions()[0].health, 110);
}

TEST(Battle, ArmourDoesNothingWhereTheServerSetsNoEffect) {
  auto settings = plainSettings();
  settings.SetField("constControl", XSONObject::obj());
  const auto side = record("", {{cavalry, 10, 100, 100, 1, {{UnitAttribute::armor, 100}}}});
  engine::Random chance(1);
  const Battle battle({.attacker = side, .defender = side, .gameSettings = settings, .mode = "normal"},
                      chance);
  EXPECT_EQ(battle.attacker().legions()[0].armorEffect, 100);
}

TEST(Battle, TheStrongestCityOfAKindCounts) {
  const auto settings =
      XSONObject::Parse(R"({"worldDominationControl": {"lvFactor": 30, "st1v2": 2, "st4v2": 8}})");
  BattleBonuses bonuses;
  addCityBonus(bonuses, settings, 4, 10, 6);
  addCityBonus(bonuses, settings, 4, 0, 6);
  addCityBonus(bonuses, settings, 1, 0, 1);
  EXPECT_EQ(bonuses.cityAtk[cavalry], 33);
  EXPECT_EQ(bonuses.cityHealth[lightInfantry], 2);
  EXPECT_EQ(bonuses.cityAtk[lightInfantry], 0);
}

TEST(Battle, AWeakenedDefenderFightsWithFewerUnitsButKeepsAll) {
  for (auto [reduce, fighting] : {std::pair{50, 2}, {95, 0}, {0, 3}}) {
    auto defender = record("D", {{cavalry, 3, 100, 100}});
    defender["playerInfo"].SetField("militaryReduce", reduce);
    const auto before = defender.ToString();
    engine::Random chance(1);
    const Battle battle(
        {.attacker = defender, .defender = defender, .gameSettings = plainSettings(), .mode = "normal"},
        chance);
    int64_t units = 0;
    for (const Legion& legion : battle.defender().legions()) units += legion.num;
    EXPECT_EQ(units, fighting) << reduce;
    EXPECT_EQ(defender.ToString(), before);
  }
}

TEST(Battle, BorrowedArmiesFightOnlyWhereAllowed) {
  auto attacker = record("A", {{cavalry, 100, 100, 100}});
  auto lent = attacker["units"]["cavalry"].clone();
  lent.SetField("unitType", "cavalry");
  attacker["units"].SetField("broArmy", lent);
  for (bool may : {true, false}) {
    engine::Random chance(1);
    Battle battle({.attacker = attacker,
                   .defender = record("D", {{heavyInfantry, 300, 100, 100}}),
                   .gameSettings = plainSettings(),
                   .mode = "normal",
                   .borrowedFight = may},
                  chance);
    battle.runBattleRounds();
    const auto lost = lostBy(battle.attacker());
    ASSERT_EQ(lost.size(), may ? 2u : 1u);
    EXPECT_GT(lost.back(), 0);
  }
}

namespace {

// A random army, from a few recruits to more units than the game's numbers can hold.
XSONObject anyArmy(engine::Random& chance) {
  const auto any = [&](int64_t most) { return int64_t(std::pow(double(most), chance.fraction())) - 1; };
  const int64_t size = chance.whole(0, 50) == 0 ? 2000000000 : 100000;
  std::vector<Troop> troops;
  for (UnitType type : unitTypes) {
    Troop troop{type, any(size), any(size), any(size), int(chance.whole(0, 8))};
    for (size_t k = 2; k < unitAttributeNames.size(); ++k)
      troop.attributes.push_back({UnitAttribute(k), any(5000)});
    if (chance.whole(0, 4) > 0) troops.push_back(troop);
  }
  auto made = record("", troops);
  auto strategies = XSONObject::obj(), buff = XSONObject::obj();
  for (const auto name : strategyNames)
    strategies.SetField(name, XSONObject::obj({{"strength", any(5000)}, {"valid", chance.whole(0, 2)}}));
  for (std::string_view name : {"VengefulSpirit", "RequiemofSouls", "FogofWar", "WinterComing"})
    buff.SetField(name, XSONObject::obj({{"valid", chance.whole(0, 2)}}));
  made.SetField("strategies", strategies);
  made.SetField("buff", buff);
  return made;
}

}  // namespace

TEST(Battle, RandomBattlesLeaveNoNegativeUnits) {
  engine::Random armies(5);
  const auto settings = plainSettings();
  for (uint64_t seed = 0; seed < 10000; ++seed) {
    const BattleTerms terms{
        .attacker = anyArmy(armies), .defender = anyArmy(armies), .gameSettings = settings, .mode = "normal"};
    std::string told[2];
    for (auto& text : told) {
      engine::Random chance(seed);
      Battle battle(terms, chance);
      battle.runBattleRounds();
      for (const Army* army : {&battle.attacker(), &battle.defender()}) {
        ASSERT_TRUE(std::isfinite(army->validRatio) && army->validRatio >= 0) << seed;
        ASSERT_TRUE(army->lostPercentage() >= 0 && army->lostPercentage() <= 1) << seed;
        for (const Legion& legion : army->legions()) {
          ASSERT_GE(legion.current, 0) << seed;
          ASSERT_EQ(legion.current + legion.totalLost, legion.num) << seed;
          text += std::to_string(legion.current) + ' ';
        }
      }
    }
    ASSERT_EQ(told[0], told[1]) << seed;  // the same seed, the same battle
  }
}
