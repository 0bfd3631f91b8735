#include "worldwar/city_row.h"

#include <algorithm>

#include "data/database.h"
#include "data/numbers.h"
#include "data/times.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "rules/cities.h"
#include "rules/city_lists.h"
#include "rules/city_war.h"
#include "texts/city_texts.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/stars.h"

namespace game {

COMPONENT(CtlWorldWarCityItem);

void CtlWorldWarCityItem::fill(const std::string& ucid) {
  ucid_ = ucid;
  const auto land = i->cities->land(ucid), live = i->cities->live(ucid);
  const auto star = land["st"].n();
  cityNation->setSprite(getSprite(land["co"].str()));
  cityName->setText(u->cityTexts->getCityName(ucid));
  cityLv->setText(std::to_string(live["lv"].n()));
  stars->setCount(star);
  cityBonus->setText(u->cityTexts->getWorldWarCityBuffText(ucid));
  edge->setTint(i->cityWar->isCityInSpecialList(ucid) ? special : star >= 4 ? great : plain);
  tsNumber->setText(getNumberText(i->cityWar->getCityDeployTS(ucid)));
  setCheck(*tsCheck, i->cityWar->checkCityDeployTS(ucid));
  cityFav->setSprite(i->cityLists->isCityFavoriate(ucid) ? "favourite" : "noFavourite");
  showOwner();
  // The bonus and the owner's name share one line if both fit.
  constexpr float least = 200, signsAndGaps = 49;
  const auto left = cityBonus->object().parent()->size().x - owner->wantedWidth() - signsAndGaps;
  cityBonus->object().setSize({std::min(cityBonus->wantedWidth() + 1, std::max(least, left)), 40});
  showAction();
}

// Countdowns go on while a finger is down; `showRows` doesn't call `fill` then.
void CtlWorldWarCityItem::eachFrame() {
  if (!ucid_.empty() && i->cities->live(ucid_).exists()) showAction();
}

void CtlWorldWarCityItem::showOwner() {
  const auto live = i->cities->live(ucid_);
  const bool isHeld = live["ownerList3"].Count() > 0;
  ownerNation->show(isHeld);
  if (!isHeld) {
    ownerBroIcon->hide();
    return owner->setText(text("NotOccupied"));
  }
  const auto holder = live["ownerInfo3"];
  const bool isOwn = i->cityWar->isCityOwner(ucid_);  // `ownerInfo3` may name another one of several holders
  const auto badge = isOwn ? i->d->db["brotherhood"] : holder["brotherhood"];
  const auto brotherhood = badge.exists() ? badge["brotherhoodName"].str("") : "";
  ownerBroIcon->show(!brotherhood.empty());
  if (!brotherhood.empty()) ownerBroIcon->setSprite(getSprite(badge["brotherhoodIcon"].str("none")));
  ownerNation->setSprite(getSprite(isOwn ? i->d->db["playerInfo"]["nation"].str() : holder["nation"].str()));
  owner->setText(engine::literal(isOwn ? i->d->username : holder["username"].str()) +
                 (brotherhood.empty() ? "" : ", " + engine::literal(brotherhood)));
}

void CtlWorldWarCityItem::showAction() {
  const auto& war = *i->cityWar;
  const bool isOpen = war.checkCityDeployTime(ucid_), isOwn = war.isCityOwner(ucid_);
  // In its attack window the city may change hands, reported a little later: no loot until then.
  const bool isSafelyHeld = isOwn && i->cities->live(ucid_)["pu2"].n() > i->d->serverTime;
  const auto loots = isSafelyHeld ? war.getOccupiedCityLootLeft(ucid_) : 0;
  const auto countdown = u->cityTexts->getWindowCountdown(ucid_);
  card->setSprite(isOpen || loots > 0 ? "card" : "cardPlain");
  card->setTint(isOpen || loots > 0 ? Colour{} : closed);
  deployButton->show(isOpen);
  lootButton->show(loots > 0);
  const auto rest = war.getOccupiedCityLootCountdown(ucid_);
  setUsable(*lootButton, rest <= 0);
  waiting->show(!isOpen && loots == 0);
  window->show(isOpen);
  currentRank->show(isOpen);
  waitTime->setText(countdown);
  lootLeft->setText(rest > 0 ? getCountdownText(rest) : text("LootsLeft", {std::to_string(loots)}));
  if (!isOpen) return;
  deployButton->get<Image>()->setTint(engine::colourNamed(isOwn ? "blue" : "red"));
  deployTitle->setText(text(isOwn ? "Defense" : "BtnAttack"));
  deployCountdown->setText(countdown);
  currentRank->setText(u->cityTexts->getCityDeployRank(ucid_));
  const auto lasts = war.getCityAttackWindowMilli(ucid_);
  const auto left = i->cities->live(ucid_)["pu2"].n() + lasts - i->d->serverTime;
  window->setFill(float(left) / float(std::max<int64_t>(1, lasts)));
  window->setTint(engine::colourNamed(3 * left > lasts ? "lime" : "red"));
}

void CtlWorldWarCityItem::openCity() {
  if (const auto why = i->cityWar->getDeployHint(ucid_); !why.empty()) return u->say(why, Tone::bad);
  i->cityWar->chosen.city = ucid_;
  u->openOver("wwPreDeployUI");
}

void CtlWorldWarCityItem::loot() { i->cityWar->occupiedCityLoot(ucid_); }

void CtlWorldWarCityItem::changeFavStatus() {
  if (!i->cityLists->deleteCityFromFavoriate(ucid_) && !i->cityLists->addCityToFavoriate(ucid_))
    u->say("FavHint", Tone::bad);
}

}  // namespace game
