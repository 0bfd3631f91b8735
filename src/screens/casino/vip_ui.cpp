#include <algorithm>

#include "engine/text.h"
#include "game/hubs.h"
#include "rules/vip.h"
#include "texts/player_texts.h"
#include "ui/text_bar.h"

namespace game {
namespace {

// The perks of each VIP level, one page per level; opens at the player's level.
class CtlVIPUI : public GameComponent {
 public:
  SCENE(Text, level, desc);
  SCENE(TextBar, processBar);
  SCENE(List<Object>, perks);  // one card for each, in the order of getVIPPerkDescsByLv
  SCENE(Object, minusBtn, plusBtn);
  ACTIONS(minus, plus);

  void shown() override { lvIndex_ = i->vip->getVIPLevel(); }
  void eachFrame() override {
    const int own = i->vip->getVIPLevel();
    level->setText(text("VIPLv", {std::to_string(lvIndex_)}));
    processBar->set(lvIndex_ < own ? 1 : lvIndex_ == own ? i->vip->getVIPProcess() : 0, "");
    desc->setText(lvIndex_ < own ? text("VIPGet1") : u->playerTexts->getVIPDescAfterCurrentLv(lvIndex_ + 1));
    const auto lines = u->playerTexts->getVIPPerkDescsByLv(lvIndex_);
    for (size_t k = 0; k < lines.size(); ++k) {
      perks[k]->show(!lines[k].empty());
      perks[k]->find("words")->get<Text>()->setText(lines[k]);
    }
    minusBtn->show(lvIndex_ > 1);
    plusBtn->show(lvIndex_ < Vip::highest);
  }
  // Two taps may come within a frame, before the button hides.
  void minus() { lvIndex_ = std::max(1, lvIndex_ - 1); }
  void plus() { lvIndex_ = std::min(Vip::highest, lvIndex_ + 1); }

 private:
  int lvIndex_ = 1;
};
COMPONENT(CtlVIPUI);

}  // namespace
}  // namespace game
