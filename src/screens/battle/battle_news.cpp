#include "rules/reports.h"
#include "texts/battle_texts.h"

namespace game {
namespace {

// Shows the result of the player's battle as soon as it has ended, over any screen.
class BattleNews : public GameComponent {
 public:
  void eachFrame() override {
    const auto report = i->reports->takeNews();
    if (!report.exists()) return;
    u->toast(u->battleTexts->getAttackNews(report), report["stars"].n(0) > 0 ? Tone::good : Tone::bad);
  }
};
COMPONENT(BattleNews);

}  // namespace
}  // namespace game
