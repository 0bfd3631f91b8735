#include "data/database.h"
#include "data/numbers.h"
#include "engine/text.h"
#include "rules/gem_offers.h"
#include "rules/opponents.h"
#include "texts/battle_texts.h"
#include "ui/entry_tile.h"

namespace game {
namespace {

// All ways into battle. Those that rest say for how long.
class CtlBattleEntranceUI : public GameComponent {
 public:
  SCENE(EntryTile, campaign, match);
  ACTIONS(getCampaignMatch, clearCampaignCD, findMatch);

  void eachFrame() override;
  void getCampaignMatch() { i->opponents->getCampaignMatch(); }
  void clearCampaignCD() { i->opponents->gemRequestClearCampaignCD(); }
  void findMatch() { i->opponents->findMatch(); }
};
COMPONENT(CtlBattleEntranceUI);

void CtlBattleEntranceUI::eachFrame() {
  const auto left = i->opponents->getAICampaignCountdown();
  campaign->line->setText(text("BattlesToday", {u->battleTexts->getCampaignTimesDesc()}));
  left > 0 ? campaign->rest(left, i->gemOffers->calcTimeToGem(2 * left)) : campaign->open();
  match->line->setText(text("MatchCost", {getNumberText(i->opponents->getMatchTS())}));
}

}  // namespace
}  // namespace game
