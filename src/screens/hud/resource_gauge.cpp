#include "data/numbers.h"
#include "engine/animation.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/hubs.h"
#include "rules/buff_manager.h"
#include "texts/resource_texts.h"

namespace game {

// One of the player's resources at the top of the screen: how much there is, over a bar that shows how full
// its store is. The number rolls to its new value, and its picture leaps when there is notably more.
class ResourceGauge : public GameComponent {
 public:
  SCENE(std::string, resName);
  SCENE(Colour, fillColour);
  SCENE(Image, icon, process, boost);
  SCENE(Text, number);

  void created() override;
  void eachFrame() override;

 private:
  bool isBoosted() const;
  void roll(int64_t to);

  int64_t shown_ = -1;
};
COMPONENT(ResourceGauge);

void ResourceGauge::created() {
  icon->setSprite(u->resourceTexts->getResourceIcon(resName));
  process->setTint(fillColour);
}

bool ResourceGauge::isBoosted() const {
  if (resName == "money") return i->bm->hasMoneyPolicyBonus();
  return resName == "material" && i->bm->hasMaterialPolicyBonus();
}

void ResourceGauge::eachFrame() {
  boost->show(isBoosted());
  process->setFill(u->resourceTexts->getCurrentPercent(resName));
  const auto now = u->resourceTexts->getCurrent(resName);
  if (now != shown_) roll(now);
}

void ResourceGauge::roll(int64_t to) {
  constexpr int64_t part = 4, notable = 100;  // of the way each frame; a hundredth of it all
  const auto way = to - shown_;
  const bool atOnce = shown_ < 0 || std::abs(way) <= std::max(part, to / notable);
  if (!atOnce && way > 0) icon->get<engine::Animation>()->play("Pressed");
  shown_ = atOnce ? to : shown_ + way / part;
  if (shown_ == to) icon->get<engine::Animation>()->play("rest");
  number->setText(getNumberText(shown_));
}

}  // namespace game
