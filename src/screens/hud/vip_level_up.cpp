#include "engine/text.h"
#include "game/hubs.h"
#include "rules/vip.h"
#include "texts/player_texts.h"

namespace game {
namespace {

// Announces a new VIP level, and disappears by itself.
class CtlVipLvUp : public GameComponent {
 public:
  SCENE(Object, vipLvUpUI);
  SCENE(Text, vip);

  void eachFrame() override;

 private:
  int seen_ = 0;  // last known level; 0 while nobody plays
};
COMPONENT(CtlVipLvUp);

void CtlVipLvUp::eachFrame() {
  const int level = i->phase == Phase::playing ? i->vip->getVIPLevel() : 0;
  if (seen_ > 0 && level > seen_) {
    vip->setText(u->playerTexts->getVIPTitle());
    vipLvUpUI->hide();
    vipLvUpUI->show();
  }
  seen_ = level;
}

}  // namespace
}  // namespace game
