#include <array>
#include <numeric>

#include "data/database.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/routine.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "ui/rows.h"
#include "ui/text_bar.h"

namespace game {
namespace {

// Pictures of the blessings, in the order of their numbers.
constexpr std::string_view pictures[] = {"money",           "WaterBait",     "material",       "WaterFlank",
                                         "civilizationRes", "FireHumanwave", "FireStorm",      "WindBlitz",
                                         "WindMiss",        "AirDeception",  "AirDistraction", "EarthAmbush",
                                         "EarthCover"};

// A blessing of the brotherhood, which helps all of its members, and the price of its next level.
class CtlBroBuffItem : public GameComponent {
 public:
  SCENE(ItemTile, tile);
  SCENE(Text, buffName, buffDesc, buffBoost, need, price, timeSandPrice);
  SCENE(TextBar, buffLv);
  SCENE(Image, needSign, priceIcon, shine);
  SCENE(Button, upgradeButton);
  SCENE(Colour, openColour, lockedColour, enoughColour, shortColour);
  ACTIONS(doUpgrade);

  void fill(int number);
  void eachFrame() override { shine->show(engine::sceneSeconds() < shinesUntil_); }
  void doUpgrade() { i->brotherhood->broUpgradeBuff(index_); }

 private:
  void showNeed(std::string_view sign, const std::string& words);

  std::string index_;
  int64_t lv_ = -1;
  double shinesUntil_ = 0;
};
COMPONENT(CtlBroBuffItem);

void CtlBroBuffItem::fill(int number) {
  constexpr double shineSeconds = 3;
  index_ = std::to_string(number);
  const auto buff = i->d->db["brotherhood"]["memberBuff"][index_];
  const auto lv = buff["curLv"].n(), most = buff["maxLv"].n(), ministry = buff["unlockForeignMinistryLv"].n();
  if (lv_ >= 0 && lv > lv_) shinesUntil_ = engine::sceneSeconds() + shineSeconds;
  lv_ = lv;

  const bool isOpen = i->d->db["buildings"]["foreignMinistryLv"].n() >= ministry;
  tile->fill({.picture = std::string(pictures[number - 1]), .isGrey = !isOpen});
  buffName->setText(text("BroBuff" + index_ + "Name"));
  buffDesc->setText(text("BroBuff" + index_ + "Desc"));
  const auto boost = truncated(float(lv) * (float(buff["factor"].n()) / 100));
  buffBoost->setText(text("BroBuffPercent", {std::to_string(boost)}));
  buffBoost->setColour(isOpen && lv > 0 ? openColour : lockedColour);
  buffLv->set(most > 0 ? double(lv) / double(most) : 0,
              text("Lv", {std::to_string(lv)}) + "/" + text("Lv", {std::to_string(most)}));

  const auto next = i->brotherhood->getBlessing(index_);
  upgradeButton->show(isOpen && !next.isMaxLv);
  if (!isOpen) return showNeed("lock", text("BroBuffUnlockHint", {std::to_string(ministry)}));
  if (next.isMaxLv) return showNeed("crown", text("MaxedLv"));
  showNeed(next.lvCheck ? "button-ok" : "button-no", text("BroLv", {std::to_string(next.brotherhoodLv)}));
  setUsable(*upgradeButton, next.isPossible() && i->brotherhood->isPresident());
  priceIcon->setSprite(next.resource.empty() ? "none" : next.resource);
  price->setText(getNumberText(next.price));
  price->setColour(next.resCheck ? enoughColour : shortColour);
  timeSandPrice->setText(getNumberText(next.timeSand));
  timeSandPrice->setColour(next.timeSandCheck ? enoughColour : shortColour);
}

void CtlBroBuffItem::showNeed(std::string_view sign, const std::string& words) {
  needSign->setSprite(sign);
  need->setText(words);
}

class CtlBroBuffUI : public GameComponent {
 public:
  SCENE(Object, buffList, leaderDecides);

  void eachFrame() override {
    std::array<int, std::size(pictures)> numbers;
    std::iota(numbers.begin(), numbers.end(), 1);
    leaderDecides->show(!i->brotherhood->isPresident());
    showRows<CtlBroBuffItem>(buffList, "BroBuff", numbers);
  }
};
COMPONENT(CtlBroBuffUI);

}  // namespace
}  // namespace game
