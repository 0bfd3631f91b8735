#include "texts/battle_texts.h"

#include "data/database.h"
#include "data/times.h"

namespace game {

bool BattleTexts::isMatchBattling() const { return i->d->db["battles"]["matchBattling"].b(); }

float BattleTexts::getMatchBattlingProcess() const {
  const auto battles = i->d->db["battles"];
  const auto left = battles["matchBattlingUntil"].n() - i->d->serverTime,
             all = battles["matchBattlingTime"].n();
  return left < 0 || all == 0 ? 1 : 1 - float(left) / float(all);
}

std::string BattleTexts::getMatchBattlingCountdownText() const {
  return getCountdownText(i->d->db["battles"]["matchBattlingUntil"].n() - i->d->serverTime);
}

}  // namespace game
