// For developers: these stand on the workshop page of the settings.
#include "battle/battle.h"
#include "data/database.h"
#include "data/debug_log.h"
#include "data/typed_text.h"
#include "engine/input_field.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/attack.h"
#include "rules/opponents.h"
#include "rules/resources.h"
#include "rules/sync.h"

namespace game {
namespace {

// Test battles: the player's army fights itself, in any mode, or a player whose id a developer types.
class BtnBattleTest : public GameComponent {
 public:
  SCENE(InputField, targetUUID);
  ACTIONS(testSelfAttack, testTargetAttack, finish, takeLosses);

  void testSelfAttack();
  void testTargetAttack() { i->opponents->getTargetMatch(censorInput(targetUUID->text()), "test"); }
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

// Logs the attacker's average losses. These battles leave no reports.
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

// Gives a gem per press, shown as a bubble that rises and fades. Each eleventh press fills up the gems to 50.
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
