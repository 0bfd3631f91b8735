#include <vector>

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/times.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/guide.h"
#include "rules/opponents.h"
#include "screens/messages/report_view.h"
#include "ui/pictures.h"
#include "ui/rows.h"

namespace game {
namespace {

// A battle in one line. Whoever has raided the player can be paid back, once.
class CtlReportItem : public ReportView {
 public:
  SCENE(bool, isDefense);
  SCENE(Image, oppNation);
  SCENE(Text, msgTime);
  SCENE(Object, infoButton, revengeButton);
  ACTIONS(read, discard, revenge);

  void shown() override {
    if (!isDefense) i->guide->did("readReports");
  }
  void fill(const XSONObject& report);
  void read() {
    if (infoButton->isOn()) i->reports->read(side(), urid_);
  }
  void discard() { i->reports->remove(side(), urid_); }
  void revenge() { i->opponents->getTargetMatch(opponent_, urid_); }

 private:
  Reports::Side side() const { return isDefense ? Reports::Side::defence : Reports::Side::attack; }

  std::string urid_, opponent_;
};
COMPONENT(CtlReportItem);

void CtlReportItem::fill(const XSONObject& report) {
  const auto opponent = report[isDefense ? "attackerPlayerInfo" : "defenderPlayerInfo"];
  const auto mode = report["mode"].str("");
  urid_ = report["urid"].str();
  opponent_ = opponent["uuid"].str("");
  showReport(report, side());
  oppNation->setSprite(getSprite(opponent["nation"].str("none")));
  msgTime->setText(getTimeStampText(*i->lng, i->d->serverTime - report["validTimestamp"].n(0)));
  infoButton->show(mode != "spyMarch");
  revengeButton->show(isDefense && mode == "normal" && report["canRevenge"].b(false));
  get<Image>()->setSprite(isWon(report, side()) ? "paperWon" : "paperLost");
}

// The reports of one side, the newest first. A battle of the player's own is told when it is over.
class CtlReportPage : public GameComponent {
 public:
  SCENE(bool, isDefense);
  SCENE(std::string, row);
  SCENE(Object, reportList, noReports);

  void eachFrame() override;
};
COMPONENT(CtlReportPage);

void CtlReportPage::eachFrame() {
  const auto all = i->reports->all(isDefense ? Reports::Side::defence : Reports::Side::attack);
  std::vector<XSONObject> reports;
  for (int k = all.Count() - 1; k >= 0; --k)
    if (isDefense || all[k]["validTimestamp"].n(0) <= i->d->serverTime) reports.push_back(all[k]);
  noReports->show(reports.empty());
  showRows<CtlReportItem>(reportList, row, reports);
}

}  // namespace
}  // namespace game
