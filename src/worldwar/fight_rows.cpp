#include "worldwar/fight_rows.h"

#include "data/city_rewards.h"
#include "data/database.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "data/unit_types.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "texts/city_texts.h"
#include "texts/unit_texts.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "ui/unit_cell.h"

namespace game {

void showArmy(const Ref<Object>& row, const XSONObject& units) {
  constexpr int64_t allStars = 5;
  std::vector<UnitShown> cells;
  for (const auto type : unitTypes) {
    const auto unit = units[nameOf(type)];
    if (!unit.exists() || unit["own"].n() == 0 || unit["unitPhase"].n() == 0) continue;
    cells.push_back({.picture = hubs().u->unitTexts->getUnitImageByTypePhase(type, unit["unitPhase"].n()),
                     .count = unit["own"].n(),
                     .stars = unit["star"].n(allStars)});
  }
  showRows<UnitCell>(row, "WorldWar/Unit", cells);
}

COMPONENT(CtlWWFighter);

void CtlWWFighter::fill(const XSONObject& player, const XSONObject& units, State state) {
  nation->setSprite(getSprite(player["nation"].str()));
  who->setText(engine::literal(player["username"].str()));
  broIcon->setSprite(getSprite(CityTexts::getBrotherhoodIcon(player)));
  broName->setText(CityTexts::getBrotherhoodName(player));
  result->setText(state == State::won    ? getLightGreenText(text("WIN"))
                  : state == State::lost ? getLightRedText(text("LOST"))
                                         : "");
  get<Image>()->setTint(state == State::won ? winner : state == State::lost ? loser : plain);
  showArmy(army, units);
}

COMPONENT(CtlWWBattleItem);

void CtlWWBattleItem::fill(const CityRank& entry) {
  const auto player = entry.record["data"];
  const bool isOwn = entry.uuid == i->d->uuid, wins = entry.place <= 3;
  const auto number = std::to_string(entry.place);
  own->show(isOwn);
  rank->setText(wins ? "" : number);
  medal->setSprite(wins ? "medal" + number : "none");
  nation->setSprite(getSprite(player["nation"].str()));
  playerName->setText(engine::literal(player["username"].str()));
  broIcon->setSprite(getSprite(CityTexts::getBrotherhoodIcon(player)));
  broName->setText(CityTexts::getBrotherhoodName(player));
  const auto score = entry.record["score"].n();
  points->setText(getNumberText(score));

  const auto settings = i->d->db["gameSettings"]["worldWarSettings"];
  const auto won = cityRewards(settings, player["palaceLv"].n(), score);
  const auto show = [&](const Ref<Text>& words, int64_t amount, const char* ratio) {
    words->setText(settings[ratio].n() != 0 ? getNumberText(amount) : "");
  };
  show(moneyNr, won.money, "moneyValueRatio");
  show(materialNr, won.material, "materialValueRatio");
  show(tsNr, won.timeSand, "tsValueRatio");
  show(civResNr, won.civilizationRes, "civResValueRatio");
  boxNr->setText(isOwn ? getNumberText(won.chests) : "- -");
}

}  // namespace game
