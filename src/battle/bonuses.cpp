#include "battle/bonuses.h"

#include "data/numbers.h"

namespace game {
namespace {

constexpr float skillEffect = 0.3f;

// The lowest values of the multipliers, however strong the opponent's influence is.
constexpr std::array<std::pair<UnitAttribute, float>, 6> floors{{
    {UnitAttribute::atk, 0.3f},
    {UnitAttribute::atkAccuracy, 0.3f},
    {UnitAttribute::armor, 0.5f},
    {UnitAttribute::atkSpeed, 1.0f},
    {UnitAttribute::united, 0.3f},
    {UnitAttribute::morale, 0.3f},
}};

void influence(const auto& row, float effect, Army& own, Army& opponent) {
  (row.side == Side::own ? own : opponent).buffs[row.attribute] += float(row.sign) * effect;
}

void applyStrategyAndSkillBuffs(Army& own, Army& opponent, const BattleBonuses& bonuses) {
  if (bonuses.worldWarMatch >= 0) own.buffs[UnitAttribute::atk] += bonuses.worldWarMatch;
  own.buffs[UnitAttribute::atk] += bonuses.throneAtk;
  own.buffs[UnitAttribute::health] += bonuses.throneHealth;
  for (const auto& row : strategyInfluences)
    influence(row, float(own.strategyEffects[row.cause]) / 100, own, opponent);
  for (const auto& row : skillInfluences)
    if (own.activeSkills[row.cause]) influence(row, skillEffect, own, opponent);
}

void clampArmyBuffs(Army& army) {
  for (auto [attribute, least] : floors) army.buffs[attribute] = std::max(army.buffs[attribute], least);
}

}  // namespace

int64_t councilSeatBonus(const XSONObject& councils, std::string_view ubid) {
  if (!ubid.empty())
    for (const auto& [none, seat] : councils["current"]["brotherhoods"])
      if (seat["ubid"].str("") == ubid) return seat["buff"].n();
  return 0;
}

float matchBonus(int64_t seatBonus) { return float(rounded(float(seatBonus) * 0.5f)) / 10'000; }

void addCityBonus(BattleBonuses& bonuses, const XSONObject& gameSettings, int64_t stars, int64_t level,
                  int kind) {
  const auto rules = gameSettings["worldDominationControl"];
  const auto share = float(level) / float(level + rules["lvFactor"].n()) * 100;
  const auto type = UnitType((kind - 1) / 2);
  auto& percent = (kind % 2 == 1 ? bonuses.cityHealth : bonuses.cityAtk)[type];
  percent = std::max(percent, int(rules["st" + std::to_string(stars) + "v2"].n()) + rounded<int>(share));
}

void addEquipmentBonus(BattleBonuses& bonuses, const XSONObject& gameSettings, const XSONObject& playerInfo) {
  const auto equipment = playerInfo["equipmentBuff"];
  if (!equipment.exists()) return;
  for (UnitType type : unitTypes) {
    const auto percent = [&](const char* what) {
      return int(std::clamp<int64_t>(equipment[std::string(nameOf(type)) + what].n(0), 0,
                                     gameSettings["maxSingleBuff"].n()));
    };
    bonuses.equipmentAtk[type] = percent("Atk");
    bonuses.equipmentHealth[type] = percent("HP");
  }
}

void applyBattleBuffs(Army& attacker, Army& defender, const BattleBonuses& bonuses) {
  applyStrategyAndSkillBuffs(attacker, defender, bonuses);
  applyStrategyAndSkillBuffs(defender, attacker, bonuses);
  for (UnitType type : unitTypes) {
    attacker.healthBuffs[type] += float(bonuses.cityHealth[type]) / 100;
    attacker.healthBuffs[type] += float(bonuses.equipmentHealth[type]) / 100;
    attacker.atkBuffs[type] += float(bonuses.cityAtk[type]) / 100;
    attacker.atkBuffs[type] += float(bonuses.equipmentAtk[type]) / 100;
  }
  clampArmyBuffs(attacker);
  clampArmyBuffs(defender);
  for (Skill blessing : {Skill::lunaBlessing, Skill::sonofSun})
    if (attacker.activeSkills[blessing]) attacker.buffs[UnitAttribute::atk] += skillEffect;
}

}  // namespace game
