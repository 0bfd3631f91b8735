#pragma once

#include "battle/army.h"

namespace game {

// What the world gives to the player who attacks.
struct BattleBonuses {
  float worldWarMatch = 0, throneAtk = 0, throneHealth = 0;  // fractions; his opponent gains them too
  PerUnitType<int> cityAtk{}, cityHealth{};                  // percent, from occupied cities
  PerUnitType<int> equipmentAtk{}, equipmentHealth{};        // percent, from the king's equipment
};

// What a throne's position gives, in percent; stored numbers above 100 stand for losses: 110 for 10 less.
constexpr int64_t thronePercent(int64_t stored) { return stored > 100 ? 100 - stored : stored; }

// What a brotherhood's seat in the council gives its members in world wars, in hundredths of a percent;
// battles get half of it.
int64_t councilSeatBonus(const XSONObject& councils, std::string_view ubid);
float matchBonus(int64_t seatBonus);

// An occupied city strengthens one type of unit, by `kind` 1 to 12. Of several that give the same, the
// strongest counts.
void addCityBonus(BattleBonuses& bonuses, const XSONObject& gameSettings, int64_t stars, int64_t level,
                  int kind);

// What the king's equipment adds; `playerInfo` is its owner's.
void addEquipmentBonus(BattleBonuses& bonuses, const XSONObject& gameSettings, const XSONObject& playerInfo);

// Turns strategies, skills and bonuses into the multipliers of both armies.
void applyBattleBuffs(Army& attacker, Army& defender, const BattleBonuses& bonuses);

}  // namespace game
