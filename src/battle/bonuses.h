#pragma once

#include "battle/army.h"

namespace game {

// The attacker's bonuses besides strategies, skills and items.
struct BattleBonuses {
  float worldWarMatch = 0, throneAtk = 0, throneHealth = 0;  // fractions; the defender gets them, too
  PerUnitType<int> cityAtk{}, cityHealth{};                  // percent, from occupied cities
  PerUnitType<int> equipmentAtk{}, equipmentHealth{};        // percent, from the king's equipment
};

// The bonus of a position at a throne, in percent. Stored numbers above 100 are penalties: 110 stands for
// -10.
constexpr int64_t thronePercent(int64_t stored) { return stored > 100 ? 100 - stored : stored; }

// The bonus that a brotherhood's seat in the council gives its members in the world war, in hundredths of a
// percent; and the half of it that counts in battles, as a fraction.
int64_t councilSeatBonus(const XSONObject& councils, std::string_view ubid);
float matchBonus(int64_t seatBonus);

// Adds the bonus of an occupied city. Its `kind`, 1 to 12, selects a unit type and attack or health. Of
// several cities of one kind only the strongest counts.
void addCityBonus(BattleBonuses& bonuses, const XSONObject& gameSettings, int64_t stars, int64_t level,
                  int kind);

// Adds the bonuses of the king's equipment; `playerInfo` is its owner's.
void addEquipmentBonus(BattleBonuses& bonuses, const XSONObject& gameSettings, const XSONObject& playerInfo);

// Turns strategies, skills and bonuses into the multipliers of both armies.
void applyBattleBuffs(Army& attacker, Army& defender, const BattleBonuses& bonuses);

}  // namespace game
