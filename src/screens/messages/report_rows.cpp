#include <vector>

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/times.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/guide.h"
#include "rules/opponents.h"
#include "rules/reports.h"
#include "screens/messages/report_view.h"
#include "ui/pictures.h"
#include "ui/rows.h"

namespace game {
namespace {

// A battle report in one line. If it was a raid on the player, a button takes revenge, once.
class CtlReportItem : public ReportView {
 public:
  SCENE(Image, oppNation);
  SCENE(Text, msgTime);
  SCENE(Object, infoButton, revengeButton);
  ACTIONS(read, discard, revenge);

  void shown() override {
    if (list_ == Reports::attacks) i->guide->did("readReports");
  }
  void fill(const std::pair<std::string_view, XSONObject>& entry);  // its list, and the report
  void read() {
    if (infoButton->isOn()) i->reports->read(list_, urid_);
  }
  void discard() { i->reports->remove(list_, urid_); }
  void revenge() { i->opponents->getTargetMatch(opponent_, urid_); }

 private:
  std::string list_, urid_, opponent_;
};
COMPONENT(CtlReportItem);

void CtlReportItem::fill(const std::pair<std::string_view, XSONObject>& entry) {
  const auto& [list, report] = entry;
  const bool isAttack = i->reports->isAttack(list, report);
  const auto opponent = report[isAttack ? "defenderPlayerInfo" : "attackerPlayerInfo"];
  const auto mode = report["mode"].str("");
  list_ = list;
  urid_ = report["urid"].str();
  opponent_ = opponent["uuid"].str("");
  showReport(list, report, isAttack);
  oppNation->setSprite(getSprite(opponent["nation"].str("none")));
  msgTime->setText(getTimeStampText(*i->lng, i->d->serverTime - report["validTimestamp"].n(0)));
  infoButton->show(mode != "spyMarch");
  revengeButton->show(!isAttack && mode == "normal" && report["canRevenge"].b(false));
  get<Image>()->setSprite(isWon(report, isAttack) ? "paperWon" : "paperLost");
}

// One of the lists of reports, newest first. The player's own attacks are listed once they are over.
class CtlReportPage : public GameComponent {
 public:
  SCENE(std::string, list);
  SCENE(Object, reportList, noReports);

  void eachFrame() override;
};
COMPONENT(CtlReportPage);

void CtlReportPage::eachFrame() {
  std::vector<std::pair<std::string_view, XSONObject>> reports;
  for (const auto& [none, report] : i->reports->all(list))
    if (list != Reports::attacks || report["handled"].b(true)) reports.emplace_back(list, report);
  if (list != Reports::onMap) std::ranges::reverse(reports);
  noReports->show(reports.empty());
  showRows<CtlReportItem>(reportList, "ReportRow", reports);
}

}  // namespace
}  // namespace game
