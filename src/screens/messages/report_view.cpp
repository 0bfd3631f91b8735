#include "screens/messages/report_view.h"

#include "data/typed_text.h"
#include "engine/text.h"
#include "rules/reports.h"
#include "screens/common/loot_line.h"
#include "texts/battle_texts.h"
#include "ui/stars.h"

namespace game {

bool ReportView::isWon(const XSONObject& report, bool isAttack) {
  return (report["stars"].n(0) > 0) == isAttack;
}

// On the world map, the defender gets the stars that the attacker did not win.
void ReportView::showReport(std::string_view list, const XSONObject& report, bool isAttack,
                            const char* revenge) {
  constexpr int64_t allStars = 3;
  const bool won = isWon(report, isAttack);
  const bool isRevenge = !isAttack && report["mode"].str("") == "target";
  const auto taken = report["stars"].n(0);
  const auto stars = isAttack ? taken : list == Reports::onMap ? allStars - taken : 0;
  battleStars->setCount(stars);
  battleStars->show(stars > 0);
  const auto* outcome = isRevenge ? revenge : won ? "WIN" : "LOST";
  result->setText(won && !isRevenge ? getGreenText(text(outcome)) : getRedText(text(outcome)));
  msgContent->setText(isAttack ? u->battleTexts->getAttackReportMsg(report)
                               : u->battleTexts->getDefenseReportMsg(report));
  const auto inc = report[isAttack ? "attackerHonorInc" : "defenderHonorInc"];
  honor->show(inc.exists());
  if (inc.exists()) honorNr->setText((inc.n() < 0 ? "" : "+") + std::to_string(inc.n()));
  showLoot(report, isAttack);
}

void ReportView::showLoot(const XSONObject& report, bool isAttack) {
  struct Line {
    LootLine& line;
    const char* taken;
    const char* withReward = nullptr;
  };
  for (const auto& [line, taken, withReward] :
       {Line{*money, "oppLootMoney", "oppLootMoneyWithReward"},
        Line{*material, "oppLootMaterial", "oppLootMaterialWithReward"}, Line{*timeSand, "oppLootTimeSand"},
        Line{*civRes, "oppLootCivRes"}, Line{*gem, "oppLootGem"}}) {
    const auto amount = report[taken].n(0);
    if (!isAttack) {
      line.lose(amount);
      continue;
    }
    const auto all = withReward ? report[withReward].n(0) : amount;
    line.show(all != 0);
    line.set(amount, withReward ? std::optional(all - amount) : std::nullopt);
  }
}

}  // namespace game
