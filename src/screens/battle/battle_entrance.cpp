#include "data/numbers.h"
#include "data/times.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "rules/campaigns.h"
#include "rules/expedition.h"
#include "rules/gem_offers.h"
#include "rules/opponents.h"
#include "texts/battle_texts.h"
#include "ui/entry_tile.h"

namespace game {
namespace {

// The screen with all kinds of battles. Those on cooldown show the time left.
class CtlBattleEntranceUI : public GameComponent {
 public:
  SCENE(EntryTile, campaign, match, arena, broWar, expedition);
  ACTIONS(getCampaignMatch, clearCampaignCD, findMatch, getExpeditionMatch, clearExpeditionCD);

  void eachFrame() override;
  void getCampaignMatch() { i->campaigns->getCampaignMatch(); }
  void clearCampaignCD() { i->campaigns->gemRequestClearCampaignCD(); }
  void findMatch() { i->opponents->findMatch(); }
  void getExpeditionMatch() { i->expedition->getExpeditionMatch(); }
  void clearExpeditionCD() { i->expedition->gemRequestClearExpeditionCD(); }

 private:
  void showExpedition();
};
COMPONENT(CtlBattleEntranceUI);

void CtlBattleEntranceUI::eachFrame() {
  const auto left = i->campaigns->getAICampaignCountdown();
  campaign->line->setText(u->battleTexts->getCampaignTimesDesc());
  left > 0 ? campaign->rest(left, i->gemOffers->calcTimeToGem(2 * left)) : campaign->open();
  match->line->setText(text("MatchCost", {getNumberText(i->opponents->getMatchTS())}));

  if (arena->unlock("arenaUnlockPalaceLv")) arena->open();
  if (broWar->unlock("broWarUnlockPalaceLv"))
    i->brotherhood->isPlayerInBrotherhood() ? broWar->open() : broWar->close(text("NoBro"));
  if (expedition->unlock("expeditionUnlockPalaceLv")) showExpedition();
}

// An expedition that has ended can still be opened, to take its chests or to bring its army back.
void CtlBattleEntranceUI::showExpedition() {
  const bool isFighting = i->expedition->isFighting(), isUnderWay = i->expedition->isUnderWay();
  const auto left = i->expedition->getExpeditionCountdown(),
             price = isFighting ? 0 : i->expedition->getResetPrice();
  expedition->line->setText(isFighting               ? text("ExpeditionUnderWay")
                            : isUnderWay && left > 0 ? getCountdownText(left)
                                                     : "");
  isUnderWay || left <= 0 ? expedition->open(price) : expedition->rest(left, price);
}

}  // namespace
}  // namespace game
