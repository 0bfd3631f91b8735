#include "data/database.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "rules/cities.h"
#include "rules/city_war.h"
#include "rules/units.h"
#include "screens/training/train_item.h"
#include "texts/city_texts.h"
#include "texts/player_texts.h"
#include "ui/amount.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/requirement.h"

namespace game {
namespace {

// The screen on which the player chooses the soldiers to send to a city of the world war.
class CtlWWDeployUI : public GameComponent {
 public:
  SCENE(Image, flag);
  SCENE(Text, title, countdown, troopNotice);
  SCENE(List<CtlTrainItem>, rows);
  SCENE(CtlRequirement, timeSand);
  SCENE(Amount, population);
  SCENE(Button, deployButton);
  ACTIONS(deploy);

  void created() override;
  void shown() override { resetAll(rows); }
  void eachFrame() override;
  void deploy();
};
COMPONENT(CtlWWDeployUI);

void CtlWWDeployUI::created() {
  for (const auto& row : rows) row->setCostShown(false);
}

void CtlWWDeployUI::eachFrame() {
  const auto& ucid = i->cityWar->chosen.city;
  if (!i->cities->live(ucid).exists()) return u->close("wwDeployUI");
  const bool isOwn = i->cityWar->isCityOwner(ucid);
  flag->setSprite(getSprite(i->cities->land(ucid)["co"].str()));
  title->setText(text(isOwn ? "DeployDefense" : "DeployAttack", {i->cities->nameOf(ucid)}));
  deployButton->get<Text>()->setText(text(isOwn ? "Defense" : "Attack"));
  countdown->setText(u->cityTexts->getWindowCountdown(ucid));
  troopNotice->setText(
      text("TroopsPlayer", {getGreenText(engine::literal(u->playerTexts->getPlayerName()))}));

  int64_t room = 0;
  for (const auto& row : rows) {
    const auto unit = i->d->db["units"][row->unitType];
    const auto own = unit["own"].n(), each = i->units->getCurrentUnitPopulationByType(row->type());
    row->show(i->units->isUnitTypeUnlocked(row->type()));
    row->fill(unit, getNumberText(own), own * each);
    row->count->setMost(own);  // a battle may have taken some meanwhile
    row->count->setUsable(own > 0);
    room += row->count->amount() * each;
  }
  population->set(room);
  timeSand->set(u->cityTexts->getCityDeployTS(ucid), i->cityWar->checkCityDeployTS(ucid));
  setUsable(*deployButton, i->cityWar->isCityDeployable(ucid));
}

// Once the army is on its way, closes the city's screens down to the list of cities.
void closeCity(UIEngine& u) {
  for (const char* panel : {"wwIllusionUI", "wwDeployUI", "wwPreDeployUI"}) u.close(panel);
}

void CtlWWDeployUI::deploy() {
  auto& chosen = i->cityWar->chosen;
  chosen.army = amountsIn(rows);
  if (isAnyChosen(rows) && i->d->db["playerInfo"]["gem"].n() >= i->cityWar->getIllusionPrice(chosen.army))
    return u->openOver("wwIllusionUI");
  if (i->cityWar->deploy(chosen.city, chosen.army)) closeCity(*u);
}

// Offers illusions: for gems, an army fights as if it were larger.
class CtlWWIllusionUI : public GameComponent {
 public:
  SCENE(Slider, illusionSlider);
  SCENE(Text, illusionMulti);
  SCENE(Amount, illusionPrice);
  SCENE(Image, illusionCheck);
  SCENE(Button, yesButton);
  ACTIONS(illusionDo, illusionSkip);

  void shown() override { illusionSlider->setValue(0); }
  void eachFrame() override;
  void illusionDo() { send(times()); }
  void illusionSkip() { send(0); }

 private:
  int64_t times() const { return rounded(illusionSlider->value() * 4) + 1; }
  void send(int64_t illusions);
};
COMPONENT(CtlWWIllusionUI);

void CtlWWIllusionUI::eachFrame() {
  const auto price = multiplied(times(), i->cityWar->getIllusionPrice(i->cityWar->chosen.army));
  illusionMulti->setText("X " + std::to_string(times()));
  illusionPrice->set(price);
  const bool isEnough = i->d->db["playerInfo"]["gem"].n() >= price;
  setCheck(*illusionCheck, isEnough);
  setUsable(*yesButton, isEnough);
}

void CtlWWIllusionUI::send(int64_t illusions) {
  const auto& chosen = i->cityWar->chosen;
  i->cityWar->deploy(chosen.city, chosen.army, illusions) ? closeCity(*u) : u->close("wwIllusionUI");
}

}  // namespace
}  // namespace game
