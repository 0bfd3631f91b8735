#include "rules/reports.h"
#include "texts/battle_texts.h"

namespace game {
namespace {

// Tells how a battle of the player's ended, as soon as it has.
class BattleNews : public GameComponent {
 public:
  void eachFrame() override {
    const auto report = i->reports->takeNews();
    if (!report.exists()) return;
    const bool won = report["stars"].n(0) > 0;
    u->toast(u->battleTexts->getAttackNews(report), won ? Tone::good : Tone::bad);
    object().call("sound", won ? "Audio/Effects/success" : "Audio/Effects/failure");
  }
};
COMPONENT(BattleNews);

}  // namespace
}  // namespace game
