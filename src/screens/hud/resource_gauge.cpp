#include "data/numbers.h"
#include "engine/animation.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/hubs.h"
#include "rules/buff_manager.h"
#include "texts/resource_texts.h"

namespace game {
namespace {

// Details below a resource gauge while a finger holds it: stock and capacity, production, and all bonuses.
class CtlResourcePopupDetails : public GameComponent {
 public:
  SCENE(Text, detailTitle, resourceNumber, resourceProductionNumber, resourceBuff);
  SCENE(Image, resourceIcon, resourceProductionIcon);

  void open(const std::string& resName, const Object& gauge);
  void eachFrame() override;

 private:
  std::string resName_ = "money";
};
COMPONENT(CtlResourcePopupDetails);

void CtlResourcePopupDetails::open(const std::string& resName, const Object& gauge) {
  resName_ = resName;
  object().setPosition({gauge.position().x, object().position().y, 0});
  show();
}

void CtlResourcePopupDetails::eachFrame() {
  const auto& texts = *u->resourceTexts;
  detailTitle->setText(texts.getResourceDetailTitle(resName_));
  resourceNumber->setText(texts.getCurrentDetail(resName_));
  resourceProductionNumber->setText(texts.getCurrentProduction(resName_));
  resourceBuff->setText(texts.getBoostTotalText(resName_));
  for (const auto& icon : {resourceIcon, resourceProductionIcon})
    icon->setSprite(texts.getResourceIcon(resName_));
}

// One of the player's resources at the top of the screen: a number, over a bar that shows how full its store
// is. The number rolls to its new value, and the picture hops when there is notably more. Holding the gauge
// shows details.
class ResourceGauge : public GameComponent {
 public:
  SCENE(std::string, resName);
  SCENE(Colour, fillColour);
  SCENE(Image, icon, process, boost);
  SCENE(Text, number);
  SCENE(CtlResourcePopupDetails, resourceDetail);

  void created() override;
  void eachFrame() override;
  void pressed(Pointer) override {
    if (resName != "gem") resourceDetail->open(resName, object());
  }
  void released(Pointer) override { resourceDetail->hide(); }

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
  // The number moves by a fourth of the way per frame; changes of less than 1 % show at once.
  constexpr int64_t part = 4, notable = 100;
  const auto way = to - shown_;
  const bool atOnce = shown_ < 0 || std::abs(way) <= std::max(part, to / notable);
  if (!atOnce && way > 0) icon->get<engine::Animation>()->play("Pressed");
  shown_ = atOnce ? to : shown_ + way / part;
  if (shown_ == to) icon->get<engine::Animation>()->play("rest");
  number->setText(getNumberText(shown_));
}

}  // namespace
}  // namespace game
