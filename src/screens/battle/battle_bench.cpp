// For those who make the game: on the workshop page of the settings.
#include "battle/battle.h"
#include "data/database.h"
#include "data/debug_log.h"
#include "engine/input_field.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/attack.h"
#include "rules/opponents.h"
#include "rules/resources.h"
#include "rules/sync.h"

namespace game {
namespace {

// Tries the battle's rules: the player's army fights itself, in any mode and to any end, or somebody whom a
// developer names.
class BtnBattleTest : public GameComponent {
 public:
  SCENE(InputField, targetUUID);
  ACTIONS(testSelfAttack, testTargetAttack, finish, takeLosses);

  void testSelfAttack();
  void testTargetAttack() { i->opponents->getTargetMatch(targetUUID->text(), "test"); }
  void finish(std::string_view mode) { i->attack->finishBattle(fight(mode), i->d->uuid); }
  void takeLosses() { i->attack->applyLossesToUnits(fight("normal").attacker()); }

 private:
  Battle fight(std::string_view mode) const;
};
COMPONENT(BtnBattleTest);

Battle BtnBattleTest::fight(std::string_view mode) const {
  auto self = i->d->db.clone();
  if (mode == "campaign") {
    self["playerInfo"].SetField("battleID", "battle0");
    self.SetField("aiArmyValue", calcArmyValue(self));
  }
  Battle battle(i->attack->termsOf(mode, self), engine::chance());
  battle.runBattleRounds();
  return battle;
}

// How much both lose on an average. It leaves no reports.
void BtnBattleTest::testSelfAttack() {
  constexpr int battles = 4;
  int64_t lost = 0, value = 0;
  for (int k = 0; k < battles; ++k) {
    const auto report = i->attack->resultOf(fight("normal"), i->d->uuid);
    i->r->queue("updateBattleResult", report);
    lost += report["attackerLostPercentage"].n();
    value = report["attackerTotalValue"].n();
  }
  xDebug::logError("平均损失率 ", float(lost) / 100 / battles, " 总计战斗次数 ", battles, " totalValue ",
                   value);
}

// A gem a press, which rises and fades. The eleventh fills a small purse.
class AnimGemBubble : public GameComponent {
 public:
  SCENE(Object, bubble);
  ACTIONS(add1Gem);
  void add1Gem();

 private:
  int count_ = 0;
};
COMPONENT(AnimGemBubble);

void AnimGemBubble::add1Gem() {
  constexpr int presses = 11;
  constexpr int64_t purse = 50;
  i->resources->incGem(1);
  bubble->hide();
  bubble->show();
  if (++count_ < presses) return;
  count_ = 0;
  i->resources->incGem(std::max<int64_t>(0, purse - i->d->db["playerInfo"]["gem"].n()));
  i->sync->heartbeat();
}

}  // namespace
}  // namespace game
