#include "screens/common/loot_line.h"

#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/text.h"
#include "texts/battle_texts.h"

namespace game {

COMPONENT(LootLine);

void LootLine::set(int64_t taken, std::optional<int64_t> reward, bool isAtWar) {
  number->setText(BattleTexts::getLootText(taken, reward, isAtWar));
}

void LootLine::lose(int64_t taken) {
  show(taken != 0);
  number->setText(getRedText("-" + getNumberText(taken)));
}

}  // namespace game
