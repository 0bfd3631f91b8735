#include "ui/player_line.h"

#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "ui/amount.h"
#include "ui/pictures.h"

namespace game {

COMPONENT(PlayerLine);

void PlayerLine::fill(const PlayerShown& player) {
  nation->setSprite(getSprite(player.nation));
  nation->show(!player.nation.empty());
  who->setText(engine::literal(player.name));
  vip->setText("VIP " + std::to_string(player.vip));
  vip->show(player.vip > 0);
  brotherhoodIcon->setSprite(getSprite(player.brotherhoodIcon));
  brotherhoodIcon->show(!player.brotherhoodIcon.empty());
  brotherhood->setText(engine::literal(player.brotherhood));
  brotherhood->show(!player.brotherhood.empty());
  honor->set(player.honor);
}

}  // namespace game
