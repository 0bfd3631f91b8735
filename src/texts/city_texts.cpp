#include "texts/city_texts.h"

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "data/typed_text.h"
#include "engine/markup.h"
#include "rules/buff_manager.h"
#include "rules/cities.h"
#include "rules/city_war.h"
#include "texts/unit_texts.h"

namespace game {

std::string CityTexts::getCityName(std::string_view ucid) const {
  return text(i->cities->land(ucid)["co"].str()) + " - " + i->cities->nameOf(ucid);
}

std::string CityTexts::getWorldWarCityBuffText(std::string_view ucid) const {
  BattleBonuses bonuses;
  i->cities->addBonus(bonuses, ucid);
  std::string words;
  for (const auto type : unitTypes)
    for (const auto& [what, percent] :
         {std::pair("health", bonuses.cityHealth[type]), std::pair("atk", bonuses.cityAtk[type])})
      if (percent > 0)
        words =
            text("CityBonus", {u->unitTexts->getUnitTypeShowName(type), text(what), std::to_string(percent)});
  if (words.empty() || !i->cityWar->isCityInSpecialList(ucid)) return words;
  const auto points = text("CityPoints", {std::to_string(i->cityWar->getSpecialCityScore())});
  return words + " | " + getLightRedText(points);
}

std::string CityTexts::getCityDeployTS(std::string_view ucid) const {
  return getNumberText(i->cityWar->getCityDeployRawTS(ucid)) + " -" +
         std::to_string(rounded((1 - i->bm->getWWTSBuff()) * 100)) + "%";
}

std::string CityTexts::getCityDeployRank(std::string_view ucid) const {
  const auto rank = i->cityWar->getCityDeployRank(ucid);
  return rank == 0 ? text("Unranked") : text("Ranked", {std::to_string(rank)});
}

std::string CityTexts::getWindowCountdown(std::string_view ucid) const {
  const auto opens = i->cities->live(ucid)["pu2"].n(), now = i->d->serverTime;
  if (now < opens) return getReadableCountdownText(*i->lng, opens - now);
  if (!i->cityWar->checkCityDeployTime(ucid)) return "--:--:--";
  return getCountdownText(opens + i->cityWar->getCityAttackWindowMilli(ucid) - now);
}

std::string CityTexts::getBrotherhoodName(const XSONObject& player) {
  const auto brotherhood = player["brotherhood"];
  return brotherhood.exists() ? engine::literal(brotherhood["brotherhoodName"].str()) : "- -";
}

std::string CityTexts::getBrotherhoodIcon(const XSONObject& player) {
  const auto brotherhood = player["brotherhood"];
  return brotherhood.exists() ? brotherhood["brotherhoodIcon"].str() : "none";
}

}  // namespace game
