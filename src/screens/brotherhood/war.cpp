#include "data/database.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/attack.h"
#include "rules/bro_war.h"
#include "rules/brotherhood.h"
#include "rules/opponents.h"
#include "texts/brotherhood_texts.h"
#include "ui/amount.h"
#include "ui/color_sin.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"

namespace game {
namespace {

// Lets its picture pulse while the brotherhood is at war.
class AnimBroWarNotice : public GameComponent {
 public:
  void created() override { get<AnimColorSin>()->allowAnimA = true; }
  void eachFrame() override {
    if (i->brotherhood->isPlayerInBrotherhood())
      get<AnimColorSin>()->allowAnim = i->broWar->isBrotherhoodInWar();
  }
};
COMPONENT(AnimBroWarNotice);

// A member who fights in a brotherhood war, and the points won for their side.
class CtlBroWarMemberItem : public GameComponent {
 public:
  SCENE(Text, memberTitle, memberName, memberPoints);

  void fill(const XSONObject& member) {
    memberTitle->setText(u->brotherhoodTexts->getMemberTitle(member));
    memberName->setText(engine::literal(member["memberName"].str()));
    memberPoints->setText(getNumberText(member["warPoints"].n()));
    setChosen(*get<Image>(), member["memberID"].str() == i->d->uuid);
  }
};
COMPONENT(CtlBroWarMemberItem);

// One of the two brotherhoods in a war.
class BroWarSide : public GameComponent {
 public:
  SCENE(Image, broIcon, broNation);
  SCENE(Text, broName, broHonor, broPoints);

  void fill(const XSONObject& side) {
    broIcon->setSprite(getSprite(side["brotherhoodIcon"].str()));
    broNation->setSprite(getSprite(side["brotherhoodNation"].str()));
    broName->setText(engine::literal(side["brotherhoodName"].str()));
    broHonor->setText(getNumberText(side["gloryMedals"].n()));
    broPoints->setText(getNumberText(side["proPoints"].n()));
  }
};
COMPONENT(BroWarSide);

// The brotherhood's war: points, fighters and the time left. Without a war, the president can start to look
// for an enemy.
class CtlBroWarUI : public GameComponent {
 public:
  SCENE(Object, preWar, inWar, proMemberList, oppMemberList);
  SCENE(Text, preWarNotice, countdown, battleLeft);
  SCENE(Button, startWarButton, battleButton);
  SCENE(BroWarSide, pro, opp);
  SCENE(Image, lead);
  ACTIONS(startWar, findEnemy);

  void shown() override { i->broWar->askToSettle(); }
  void eachFrame() override;
  void startWar() { i->broWar->startWar(); }
  void findEnemy() { i->opponents->findEnemy(); }

 private:
  void showWar();
};
COMPONENT(CtlBroWarUI);

void CtlBroWarUI::eachFrame() {
  const bool isWar = i->broWar->isBrotherhoodInWar(), isMatching = i->broWar->isMatching();
  preWar->show(!isWar);
  inWar->show(isWar);
  if (isWar) return showWar();
  preWarNotice->setText(text(isMatching ? "BroWarMatching" : "BroWarLeaderStart"));
  startWarButton->show(!isMatching);
  setUsable(*startWarButton, i->brotherhood->isPresident());
}

void CtlBroWarUI::showWar() {
  const auto own = i->d->db["brotherhood"], enemy = own["oppBro"];
  pro->fill(own);
  opp->fill(enemy);
  const auto ours = own["proPoints"].n(), theirs = enemy["proPoints"].n();
  lead->setFill(ours + theirs > 0 ? float(ours) / float(ours + theirs) : 0.5f);
  countdown->setText(getCountdownText(i->broWar->getBroWarCountdown()));
  battleLeft->setText(text("BroWarChances", {std::to_string(i->broWar->getChancesLeft())}));
  setUsable(*battleButton, i->broWar->canBattle() && !i->attack->isBattling());

  auto fighters = i->brotherhood->getProBrotherhoodMemberList();
  std::erase_if(fighters, [](const XSONObject& member) { return member["warBlock"].b(false); });
  showRows<CtlBroWarMemberItem>(proMemberList, "BroFighter", fighters);
  showRows<CtlBroWarMemberItem>(oppMemberList, "BroFighter", i->brotherhood->getOppBrotherhoodMemberList());
}

// A war that is over: how it ended, and what it brought.
class CtlBroWarReportItem : public GameComponent {
 public:
  SCENE(List<Object>, battleStars);
  SCENE(Text, warResult, points, oppBroName, reportTime);
  SCENE(Image, oppNationIcon, oppBroIcon);
  SCENE(Amount, money, material, civRes);

  void fill(const XSONObject& report);
};
COMPONENT(CtlBroWarReportItem);

void CtlBroWarReportItem::fill(const XSONObject& report) {
  struct Result {
    size_t stars;
    const char* key;
  };
  constexpr Result results[] = {{3, "WIN"}, {0, "LOST"}, {1, "TIE"}};
  const auto result = report["warResult"].n(), won = report["proBro"]["proPoints"].n();
  if (result >= 1 && result <= 3) {
    const auto& [stars, key] = results[result - 1];
    for (size_t k = 0; k < battleStars.size(); ++k) battleStars[k]->get<Image>()->setAvailable(k < stars);
    warResult->setText(stars > 0 ? getLightGreenText(text(key)) : getLightRedText(text(key)));
    points->setText((won >= 0 ? "+" : "") + getNumberText(won));
  }
  const auto enemy = report["oppBro"], rewards = report["rewards"];
  oppNationIcon->setSprite(getSprite(enemy["brotherhoodNation"].str()));
  oppBroIcon->setSprite(getSprite(enemy["brotherhoodIcon"].str()));
  oppBroName->setText(engine::literal(enemy["brotherhoodName"].str()));
  money->set(rewards["moneyRewards"].n());
  material->set(rewards["materialRewards"].n());
  civRes->set(std::max<int64_t>(0, rewards["civResRewards"].n()));
  reportTime->setText(getTimeStampText(*i->lng, i->d->serverTime - report["timeStamp"].n()));
}

// The list of all past wars.
class CtlBroWarHistoryUI : public GameComponent {
 public:
  SCENE(Object, warReportList, noWars);

  void eachFrame() override {
    const auto wars = newestFirst(i->broWar->getAllBroWarReports());
    noWars->show(wars.empty());
    showRows<CtlBroWarReportItem>(warReportList, "BroWarReport", wars);
  }
};
COMPONENT(CtlBroWarHistoryUI);

}  // namespace
}  // namespace game
