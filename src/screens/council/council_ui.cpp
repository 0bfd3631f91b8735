#include <cstdio>

#include "data/analysis.h"
#include "data/database.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "rules/cities.h"
#include "rules/council.h"
#include "rules/tasks.h"
#include "screens/common/ranked.h"
#include "texts/council_texts.h"
#include "ui/amount_chooser.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"

namespace game {
namespace {

std::string oneDecimal(double percent) {
  char text[32];
  std::snprintf(text, sizeof text, "%.1f%%", percent);
  return text;
}

// A brotherhood in the council: its icon, nation, name and president.
class CouncilCrest : public engine::Component {
 public:
  SCENE(Image, rankIcon, broIcon, broNation);
  SCENE(Text, broName, creatorName);

  void fill(const XSONObject& seat) {
    const auto info = seat["brotherhoodInfo"];
    rankIcon->setSprite("SC" + std::to_string(seat["rank"].n()));
    broIcon->setSprite(getSprite(info["brotherhoodIcon"].str()));
    broNation->setSprite(getSprite(info["brotherhoodNation"].str()));
    broName->setText(engine::literal(info["brotherhoodName"].str()));
    creatorName->setText(engine::literal(info["president"].str()));
  }
  void clear(int rank, const std::string& vacancy) {
    rankIcon->setSprite("SC" + std::to_string(rank));
    for (auto image : {broIcon, broNation}) image->setSprite("none");
    broName->setText(vacancy);
    creatorName->setText("- -");
  }
};
COMPONENT(CouncilCrest);

// A seat of the council, 1 to 5, taken or not.
class CtlCouncilRankItem : public GameComponent {
 public:
  SCENE(int, seat);
  SCENE(CouncilCrest, crest);
  SCENE(Text, nationName, broContribution, broBuff);

  void eachFrame() override {
    const auto members = i->council->getCouncilMembers();
    if (seat > members.Count()) {
      crest->clear(seat, text("Vacancy"));
      nationName->setText("");
      for (auto number : {broContribution, broBuff}) number->setText("- -");
      return;
    }
    const auto holder = members[seat - 1];
    const auto total = double(i->council->getCouncilCivilization());
    crest->fill(holder);
    nationName->setText(text(holder["brotherhoodInfo"]["brotherhoodNation"].str()));
    broContribution->setText(oneDecimal(total > 0 ? double(holder["civPoints"].n()) / total * 100 : 0));
    broBuff->setText(oneDecimal(double(holder["buff"].n()) / 100));
  }
};
COMPONENT(CtlCouncilRankItem);

// The council's seats, and what it has collected; before an election, the ranking of the brotherhoods.
class CtlCouncilUI : public GameComponent {
 public:
  SCENE(Text, totalCivPoints, totalResPoints, totalshopBuff, countdown);
  SCENE(Object, vacancyCover, brotherhoodRankList);
  SCENE(Button, donateButton, respectButton);
  SCENE(Text, respectTitle);
  ACTIONS(openDonate, openRespect);

  void shown() override { i->tasks->finishAll("council"); }
  void eachFrame() override;

  void openDonate();
  void openRespect() {
    u->openOver("councilRespectUI");
    i->analysis->analysisEvent("CouncilOpenDonate", "", "", 1);
  }
};
COMPONENT(CtlCouncilUI);

void CtlCouncilUI::eachFrame() {
  totalCivPoints->setText(getNumberText(i->council->getCouncilCivilization()));
  totalResPoints->setText(getNumberText(i->council->getCouncilRespect()));
  totalshopBuff->setText(u->councilTexts->getCouncilTotalShopBuff());
  donateButton->object().get<Image>()->setAvailable(i->council->mayGiveKnowledge());
  const bool isReady = i->council->checkCouncilRespectTime();
  setUsable(*respectButton, isReady);
  respectTitle->setText(isReady ? text("SCSalute") : u->councilTexts->getCouncilRespectCountdown());

  const bool isElection =
      i->council->getCouncilMembers().Count() == 0 && i->council->getCouncilElectionCountdown() > 0;
  vacancyCover->show(isElection);
  if (!isElection) return;
  countdown->setText(text("SCElection", {u->councilTexts->getCouncilElectionCountdown()}));
  std::vector<RankShown> places;
  for (const auto& [none, row] : i->cities->wwBrotherhoodRankArray()) {
    places.push_back(rankedBrotherhood(row, int64_t(places.size()) + 1));
    places.back().points = row["score"].n(0);
  }
  showRows<RankRow>(brotherhoodRankList, "RankRow", places);
}

void CtlCouncilUI::openDonate() {
  if (!i->council->isBrotherhoodInCouncil()) return u->say("SCDonateBroNotIn", Tone::bad);
  if (!i->brotherhood->isPresident()) return u->say("SCDonateLeaderOnly", Tone::bad);
  u->openOver("councilDonateUI");
}

// The panel to give the council some of the brotherhood's knowledge.
class CtlCouncilDonateCiv : public GameComponent {
 public:
  SCENE(AmountChooser, civilizationRes);
  SCENE(Button, donateBtn);
  ACTIONS(doDonation);

  void shown() override { civilizationRes->reset(); }
  void eachFrame() override {
    if (!i->council->mayGiveKnowledge()) return u->close("councilDonateUI");
    civilizationRes->setMost(i->brotherhood->getStock("civilizationRes"));
    setUsable(*donateBtn, civilizationRes->amount() > 0);
  }
  void doDonation() {
    if (i->council->giveKnowledge(civilizationRes->amount())) u->close("councilDonateUI");
  }
};
COMPONENT(CtlCouncilDonateCiv);

// The panel to pay respect to the council, for a price.
class CtlCouncilPayRespect : public GameComponent {
 public:
  SCENE(Text, donationCount, donationCountDown);
  SCENE(Image, resChecksign);
  SCENE(Button, donateBtn);
  ACTIONS(doDonation);

  void eachFrame() override {
    const auto price = i->council->getCouncilRespectPrice();
    const bool isReady = i->council->checkCouncilRespectTime(),
               isEnough = i->d->db["playerInfo"]["money"]["curPoints"].n() >= price;
    donationCount->setText(getNumberText(price));
    donationCountDown->show(!isReady);
    donationCountDown->setText(u->councilTexts->getCouncilRespectCountdown());
    setCheck(*resChecksign, isEnough);
    setUsable(*donateBtn, isReady && isEnough);
  }
  void doDonation() {
    if (i->council->payRespect()) u->close("councilRespectUI");
  }
};
COMPONENT(CtlCouncilPayRespect);

// A council of the past, by the brotherhood that led it.
struct PastCouncil {
  int number;
  XSONObject seat;
};

class CtlCouncilHistoryItem : public GameComponent {
 public:
  SCENE(CouncilCrest, crest);
  SCENE(Text, councilRound);

  void fill(const PastCouncil& council) {
    crest->fill(council.seat);
    councilRound->setText(text("CouncilNr", {std::to_string(council.number)}));
  }
};
COMPONENT(CtlCouncilHistoryItem);

// The list of past councils, newest first.
class CtlCouncilHistoryUI : public GameComponent {
 public:
  SCENE(Object, councilHistoryList, noCouncils);

  void eachFrame() override {
    std::vector<PastCouncil> past;
    const auto history = i->council->getCouncilHistory();
    for (int k = history.Count(); k > 0; --k)
      if (history[k - 1].Count() > 0) past.push_back({k, history[k - 1][0]});
    noCouncils->show(past.empty());
    showRows<CtlCouncilHistoryItem>(councilHistoryList, "PastCouncil", past);
  }
};
COMPONENT(CtlCouncilHistoryUI);

}  // namespace
}  // namespace game
