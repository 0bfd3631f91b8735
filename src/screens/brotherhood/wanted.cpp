#include "data/database.h"
#include "data/lng_manager.h"
#include "data/times.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/attack.h"
#include "rules/opponents.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"

namespace game {
namespace {

// An attack on a member. Any member may avenge it, until one of them has won.
class CtlBroWantedItem : public GameComponent {
 public:
  SCENE(Image, oppNation, oppBroIcon);
  SCENE(Text, defenderName, oppName, oppBroName, revenged, wantedTime);
  SCENE(Button, revengeBtn);
  ACTIONS(broRevengeRequest);

  void fill(const XSONObject& wanted);
  void broRevengeRequest() { i->opponents->getTargetMatch(target_, urid_, true); }

 private:
  std::string urid_, target_;
};
COMPONENT(CtlBroWantedItem);

void CtlBroWantedItem::fill(const XSONObject& wanted) {
  const auto attacker = wanted["attackerPlayerInfo"];
  urid_ = wanted["urid"].str();
  target_ = attacker["uuid"].str();
  defenderName->setText(engine::literal(wanted["defenderName"].str()));
  oppName->setText(engine::literal(wanted["attackerName"].str()));
  oppNation->setSprite(getSprite(attacker["nation"].str()));
  oppBroName->setText(engine::literal(attacker["brotherhoodName"].str("- -")));
  oppBroIcon->setSprite(getSprite(attacker["brotherhoodIcon"].str("none")));
  wantedTime->setText(getTimeStampText(*i->lng, i->d->serverTime - wanted["validTimestamp"].n()));

  const bool isRevenged = wanted["broRevenged"].b(false);
  revengeBtn->show(!isRevenged);
  revenged->show(isRevenged);
  if (isRevenged)
    revenged->setText(text("RevengedBy", {getLightRedText(engine::literal(wanted["revenger"].str("")))}));
  setUsable(*revengeBtn, !i->attack->isBattling());
}

// The list of attacks on members.
class CtlBroWantedUI : public GameComponent {
 public:
  SCENE(Object, wantedList, noWanted);

  void eachFrame() override {
    const auto wanted = newestFirst(i->d->db["brotherhood"]["wantedList"]);
    noWanted->show(wanted.empty());
    showRows<CtlBroWantedItem>(wantedList, "BroWanted", wanted);
  }
};
COMPONENT(CtlBroWantedUI);

}  // namespace
}  // namespace game
