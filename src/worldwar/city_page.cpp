#include <algorithm>

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "rules/cities.h"
#include "rules/city_war.h"
#include "texts/city_texts.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "ui/stars.h"
#include "worldwar/fight_rows.h"

namespace game {
namespace {

// The screen of a city that can be attacked now: who holds it, who fights for it and what that will bring
// them, and the button that sends an army.
class CtlWWBattlePreUI : public GameComponent {
 public:
  SCENE(Image, flag, ownerNation, tsCheck);
  SCENE(Text, cityName, owner, hint, cityBonus, countdown, ownRank, tsNumber);
  SCENE(CtlStars, stars);
  SCENE(Object, garrison, garrisonArmy, battleList, noBattles);
  SCENE(Button, deployButton);
  ACTIONS(openDeploy);

  void eachFrame() override;
  void openDeploy();

 private:
  void showCity(const std::string& ucid);
  std::vector<CityRank> ranking(const XSONObject& scores) const;
};
COMPONENT(CtlWWBattlePreUI);

void CtlWWBattlePreUI::eachFrame() {
  const auto& ucid = i->cityWar->chosen.city;
  const auto live = i->cities->live(ucid);
  if (!live.exists()) return u->close("wwPreDeployUI");
  showCity(ucid);
  const auto rows = ranking(live["battleScore"]);
  const bool isHeld = live["ownerList3"].Count() > 0;
  garrison->show(!isHeld);
  if (!isHeld) showArmy(garrisonArmy, i->cityWar->getGarrison(ucid));
  noBattles->show(rows.empty());
  showRows<CtlWWBattleItem>(battleList, "WorldWar/Rank", rows);
}

void CtlWWBattlePreUI::showCity(const std::string& ucid) {
  const auto land = i->cities->land(ucid), live = i->cities->live(ucid);
  const auto& war = *i->cityWar;
  const auto holder = live["ownerInfo3"];
  const auto holders = live["ownerList3"].Count();
  flag->setSprite(getSprite(land["co"].str()));
  cityName->setText(u->cityTexts->getCityName(ucid));
  stars->setCount(land["st"].n());
  cityBonus->setText(u->cityTexts->getWorldWarCityBuffText(ucid));
  ownerNation->show(holders > 0);
  if (holders > 0) ownerNation->setSprite(getSprite(holder["nation"].str()));
  owner->setText(holders > 0 ? engine::literal(holder["username"].str()) : text("NotOccupied"));
  hint->setText(text("CityMaxPlayer", {std::to_string(war.getMostOwners(ucid))}));
  countdown->setText(u->cityTexts->getWindowCountdown(ucid));
  ownRank->setText(u->cityTexts->getCityDeployRank(ucid));

  const bool isOpen = war.checkCityDeployTime(ucid);
  tsNumber->setText(getNumberText(war.getCityDeployTS(ucid)));
  setCheck(*tsCheck, war.checkCityDeployTS(ucid));
  deployButton->get<Text>()->setText(text(!isOpen                 ? "Waiting"
                                          : war.isCityOwner(ucid) ? "Defense"
                                                                  : "BtnAttack"));
  setUsable(*deployButton, isOpen);
}

// The player's own row comes first, with its true rank.
std::vector<CityRank> CtlWWBattlePreUI::ranking(const XSONObject& scores) const {
  std::vector<CityRank> rows;
  for (const auto& [uuid, record] : scores) rows.push_back({0, uuid, record});
  std::ranges::stable_sort(rows, std::greater(), [](const auto& row) { return row.record["score"].n(); });
  for (size_t k = 0; k < rows.size(); ++k) rows[k].place = int64_t(k) + 1;
  std::ranges::stable_partition(rows, [&](const auto& row) { return row.uuid == i->d->uuid; });
  return rows;
}

void CtlWWBattlePreUI::openDeploy() {
  const auto& city = i->cityWar->chosen.city;
  if (!i->cityWar->checkCityDeployTS(city) && i->brotherhood->isPresident())
    return u->say("DeployBroTSHint", Tone::bad);
  if (const auto why = i->cityWar->getDeployHint(city); !why.empty()) return u->say(why, Tone::bad);
  u->openOver("wwDeployUI");
}

// A player whose army waits for its battle at the city.
class CtlWWBattleWaitItem : public GameComponent {
 public:
  SCENE(CtlWWFighter, attacker);
  void fill(const XSONObject& march) {
    attacker->fill(march["data"], march["units"], CtlWWFighter::State::waiting);
  }
};
COMPONENT(CtlWWBattleWaitItem);

// A past battle for the city.
class CtlWWBattleHistoryItem : public GameComponent {
 public:
  SCENE(CtlWWFighter, attacker, defender);
  SCENE(Text, time);
  void fill(const XSONObject& report);
};
COMPONENT(CtlWWBattleHistoryItem);

void CtlWWBattleHistoryItem::fill(const XSONObject& report) {
  using enum CtlWWFighter::State;
  const bool isWon = report["stars"].n() > 0;
  attacker->fill(report["attackerPlayerInfo"], report["attackerUnits"], isWon ? won : lost);
  defender->fill(report["defenderPlayerInfo"], report["defenderUnits"], isWon ? lost : won);
  time->setText(getTimeStampText(*i->lng, i->d->serverTime - report["validTimestamp"].n()));
}

// The armies that wait for their battle at the city, and the battles so far.
class CtlWWBattleHistoryUI : public GameComponent {
 public:
  SCENE(Object, battleWaitList, battleHistoryList, noHistory);
  void eachFrame() override;
};
COMPONENT(CtlWWBattleHistoryUI);

void CtlWWBattleHistoryUI::eachFrame() {
  const auto live = i->cities->live(i->cityWar->chosen.city);
  if (!live.exists()) return;
  const auto waiting = newestFirst(live["battling"]), history = newestFirst(live["battleHistory"]);
  noHistory->show(waiting.empty() && history.empty());
  showRows<CtlWWBattleWaitItem>(battleWaitList, "WorldWar/Waiting", waiting);
  showRows<CtlWWBattleHistoryItem>(battleHistoryList, "WorldWar/Battle", history);
}

}  // namespace
}  // namespace game
