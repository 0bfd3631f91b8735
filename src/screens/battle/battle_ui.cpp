#include "battle/modes.h"
#include "data/database.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/animation.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/arena.h"
#include "rules/attack.h"
#include "rules/buff_manager.h"
#include "rules/opponents.h"
#include "rules/stamina.h"
#include "rules/sync.h"
#include "screens/battle/army_row.h"
#include "screens/common/loot_line.h"
#include "texts/battle_texts.h"
#include "texts/building_texts.h"
#include "texts/council_texts.h"
#include "texts/player_texts.h"
#include "texts/unit_texts.h"
#include "ui/amount.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/ready_chest.h"
#include "ui/rows.h"
#include "ui/text_bar.h"

namespace game {
namespace {

// Battle modes, and the text keys of their titles on this screen.
constexpr std::pair<std::string_view, const char*> titles[] = {{"normal", "MatchBattle"},
                                                               {"target", "Revenge"},
                                                               {"arena", "Arena"},
                                                               {"campaign", "Campaign"},
                                                               {"broWar", "BroWar"}};

// The screen before an attack: the opponent, what a victory would bring, and the defending army.
class CtlBattleUI : public GameComponent {
 public:
  SCENE(Text, battleTitle);
  SCENE(Object, contents, staminaUI, broWarNotice, landscape);
  SCENE(bool, emptyTest);  // for developers: every search finds nobody
  SCENE(TextBar, stamina);
  SCENE(ReadyChest, staminaReward);

  SCENE(Object, oppPlayerInfoUI, oppPlayerBroUI, oppPlayerHonorUI, oppBroPointsTitle, nationWarStatus);
  SCENE(Image, oppPlayerNationIcon, oppPlayerBroIcon, homeNation, enemyNation);
  SCENE(Text, oppPlayerName, oppPlayerNationName, oppPlayerBroName, oppPlayerHonorEstimate, honorCap);
  SCENE(Object, campaignInfoUI);
  SCENE(Text, campaignName, campaignTime, campaignDesc);
  SCENE(List<Image>, troops);  // land units of a campaign's army

  SCENE(LootLine, lootMoney, lootMaterial, lootCivRes, lootExp);
  SCENE(Object, councilBuffPanel, honorCapPanel);
  SCENE(Text, councilBuff);
  SCENE(Image, barrackIcon);
  SCENE(Object, army);

  SCENE(Button, attackButton, matchButton);
  SCENE(Object, refillButton);
  SCENE(Amount, attackCost, matchCost, staminaMissing);
  SCENE(Image, attackCheck, matchCheck);
  SCENE(Colour, plainTitle, revengeTitle);
  ACTIONS(attack, nextOpponent, refillStamina, claimPvPReward);

  void created() override { i->opponents->emptyTest = emptyTest; }
  void shown() override { shownOpponent_ = {}; }
  void hidden() override;
  void eachFrame() override;

  void attack() { i->attack->attack(); }
  void nextOpponent() { i->opponents->getNextMatch(); }
  void refillStamina() { i->stamina->gemRequestBuyStamina(); }
  void claimPvPReward();

 private:
  void updateOppInfo(const XSONObject& opponent);
  void showPlayer(const XSONObject& opponent);
  void showCampaign(const XSONObject& opponent);
  void showStakes(const XSONObject& opponent);
  void updateCosts();

  BattleMode mode_ = battleModes[0];
  XSONObject shownOpponent_;
};
COMPONENT(CtlBattleUI);

// Forgets the opponent when this screen is closed, but not when its whole layer is hidden.
void CtlBattleUI::hidden() {
  if (!object().isOn()) i->opponents->forget();
}

void CtlBattleUI::eachFrame() {
  if (const auto opponent = i->opponents->opponent(); opponent.exists()) {
    if (!opponent.isSame(shownOpponent_)) updateOppInfo(opponent);
    showRows<CtlBattleIntelItem>(army, "ArmyRow", Opponents::getBattleUnitsInfo(opponent));
  }
  updateCosts();
}

// Called once for each opponent, as the loot is drawn at random.
void CtlBattleUI::updateOppInfo(const XSONObject& opponent) {
  shownOpponent_ = opponent;
  mode_ = battleMode(i->opponents->mode());
  contents->get<engine::Animation>()->restart("change");
  const bool isCampaign = mode_.name == "campaign";
  battleTitle->setText(
      text(std::ranges::find(titles, mode_.name, [](const auto& title) { return title.first; })->second));
  battleTitle->setColour(mode_.name == "target" ? revengeTitle : plainTitle);
  oppPlayerInfoUI->show(!isCampaign);
  broWarNotice->show(mode_.name == "broWar" || mode_.name == "arena");
  campaignInfoUI->show(isCampaign);
  isCampaign ? showCampaign(opponent) : showPlayer(opponent);
  showStakes(opponent);
}

void CtlBattleUI::showCampaign(const XSONObject& opponent) {
  campaignName->setText(u->battleTexts->getCampaignTitle(opponent));
  campaignTime->setText(u->battleTexts->getCampaignTime(opponent));
  campaignDesc->setText(u->battleTexts->getCampaignDesc(opponent));
  const auto units = Opponents::getBattleUnitsInfo(opponent);
  for (size_t k = 0; k < troops.size(); ++k) {
    troops[k]->show(units[k].count > 0);
    troops[k]->setSprite(u->unitTexts->getUnitImageByTypePhase(units[k].type, units[k].phase));
  }
}

void CtlBattleUI::showPlayer(const XSONObject& opponent) {
  const auto info = opponent["playerInfo"], brotherhood = opponent["brotherhood"];
  const auto nation = info["nation"].str("");
  oppPlayerNationIcon->setSprite(getSprite(nation));
  oppPlayerName->setText(engine::literal(info["username"].str("")));
  oppPlayerNationName->setText(nation.empty() ? "" : text(nation));
  oppPlayerBroUI->show(brotherhood.exists());
  if (brotherhood.exists()) {
    oppPlayerBroIcon->setSprite(getSprite(brotherhood["brotherhoodIcon"].str("")));
    oppPlayerBroName->setText(engine::literal(brotherhood["brotherhoodName"].str("")));
  }
  oppPlayerHonorUI->show(mode_.movesHonour);
  oppBroPointsTitle->show(mode_.name == "broWar");
  if (mode_.movesHonour) oppPlayerHonorEstimate->setText(u->battleTexts->getOppHonorEstimateText(opponent));

  const bool isAtWar = mode_.name != "broWar" && i->opponents->isNationWarTarget(opponent);
  nationWarStatus->show(isAtWar);
  landscape->show(mode_.name != "broWar" && !isAtWar);  // only where no other information needs the room
  homeNation->setSprite(getSprite(u->playerTexts->getPlayerNation()));
  enemyNation->setSprite(getSprite(nation));
  if (isAtWar) oppPlayerNationName->setText(getRedText(oppPlayerNationName->text()));
}

void CtlBattleUI::showStakes(const XSONObject& opponent) {
  const auto loot = i->attack->getBattleLootInfo(mode_.name, opponent).value_or(BattleLoot{});
  const bool isAtWar = mode_.name == "normal" && i->opponents->isNationWarTarget(opponent);
  lootMoney->set(loot.money, loot.honorReward, isAtWar);
  lootMaterial->set(loot.material, loot.honorReward, isAtWar);
  lootCivRes->set(loot.civRes, {}, isAtWar);
  for (const auto& line : {lootMoney, lootMaterial, lootCivRes}) line->show(mode_.bringsLoot);
  lootExp->number->setText(text("ExpWon", {std::to_string(i->attack->getBattleExpInfo(mode_.name))}));

  const auto& db = i->d->db;
  const auto barrackLv = db["buildings"]["barrackLv"].n();
  const auto barrack = std::to_string(barrackLv);
  honorCapPanel->show(mode_.movesHonour);
  barrackIcon->setSprite(u->buildingTexts->getBuildingSprite("Barrack", barrackLv));
  honorCap->setText(
      text("HonorCap", {barrack, getNumberText(db["gameSettings"]["pvpControl"]["maxHonor" + barrack].n())}));
  councilBuffPanel->show(i->bm->getWorldWarMatchBuff() > 0 && mode_.name != "campaign");
  councilBuff->setText(u->councilTexts->getCouncilWWMatchBuffDesc());
}

void CtlBattleUI::updateCosts() {
  const bool hasStamina = !mode_.takesStamina || i->attack->isAttackStaminaEnough();
  staminaUI->show(mode_.takesStamina);
  stamina->set(u->playerTexts->getStaminaPercent(), u->playerTexts->getStaminaInfo());
  staminaReward->set(i->stamina->isPvPRewardReady() ? std::optional<int64_t>(0) : std::nullopt);
  staminaMissing->set(i->stamina->missingForReward());
  const auto price =
      mode_.name == "arena"
          ? i->arena->getArenaAttackCost()
          : Arena::Cost{"stamina", mode_.takesStamina ? i->stamina->getPvPStaminaCost() : 0, true};
  const bool hasPrice = mode_.takesStamina || mode_.name == "arena";
  attackCost->show(hasPrice);
  if (hasPrice) attackCost->set(price.resource, price.amount);
  attackCheck->show(hasPrice);
  setCheck(*attackCheck, price.isEnough);
  attackButton->show(hasStamina);
  refillButton->show(!hasStamina);
  const bool isOpen = i->attack->isOpen(mode_.name);
  setUsable(*attackButton, isOpen && price.isEnough && i->sync->hasSentAll());
  const bool isSearch = mode_.name == "normal", isMatchPaid = !isSearch || i->opponents->isMatchTSEnough();
  matchButton->show(mode_.hasNext);
  matchCost->set("timeSand", isSearch ? i->opponents->getMatchTS() : 0);
  matchCheck->show(isSearch);
  setCheck(*matchCheck, isMatchPaid);
  setUsable(*matchButton, isOpen && isMatchPaid);
}

void CtlBattleUI::claimPvPReward() {
  if (!i->stamina->isPvPRewardReady()) return;
  i->stamina->claimPvPRewards();
  u->close();
}

}  // namespace
}  // namespace game
