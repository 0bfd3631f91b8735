#include "texts/resource_texts.h"

#include <iomanip>
#include <sstream>

#include "data/database.h"
#include "data/durations.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "engine/log.h"
#include "rules/buff_manager.h"
#include "rules/buildings.h"
#include "rules/production.h"

namespace game {
namespace {

struct Look {
  std::string_view resName, icon, chest, textKey, detailKey = {};
};
constexpr Look looks[] = {{"money", "icon_money", "ChestGold", "Gold", "GoldDetails"},
                          {"material", "IconMaterial", "ChestMaterial", "Material", "MaterialDetails"},
                          {"timeSand", "Hourglass", "ChestTimeSand", "Timesand", "TimesandDetails"},
                          {"civilizationRes", "iconCiv", "ChestCiv", "CivPoints", "CivilizationDetails"},
                          {"gem", "iconGem", "ChestGem", "Gem"},
                          {"population", "iconHouse", "", "Population"},
                          {"exp", "Lv", "", "Exp"},
                          {"honor", "Honor", "", "Honor"},
                          {"stamina", "stamina", "", ""},
                          {"broCoin", "broCoin", "", ""},
                          {"arenaCoin", "arenaCoin", "arenaCoin", "ArenaCoin"},
                          {"sceptre", "sceptreK", "", ""}};

// Returns an empty text, and logs an error, when the table has none.
std::string_view lookOf(std::string_view resName, std::string_view Look::*part) {
  const auto* look = std::ranges::find(looks, resName, &Look::resName);
  if (look != std::end(looks) && !(look->*part).empty()) return look->*part;
  engine::log().error("resources: none is called " + std::string(resName));
  return {};
}

std::string pictureOf(std::string_view resName, std::string_view Look::*part) {
  const auto name = lookOf(resName, part);
  return std::string(name.empty() ? "none" : name);
}

// Milliseconds until the printed money is ready; 0 when nothing is printed.
int64_t printingLeft(const XSONObject& building, int64_t now) {
  if (building["type"].str() != "Bank" || !building["printing"].b()) return 0;
  return building["harvestTime"].n() - now;
}

// Money that one printing of this bank yields, without bonuses.
int64_t printed(const Buildings& buildings, const XSONObject& building) {
  const auto lv = building["lv"].n();
  return lv < 1 || building["type"].str() != "Bank" ? 0 : buildings.row("Bank", lv)["print"].n();
}

}  // namespace

int64_t ResourceTexts::getCurrent(std::string_view resName) const {
  const auto own = i->d->db["playerInfo"][resName];
  return own.IsNumber() ? own.n() : own["curPoints"].n();
}

float ResourceTexts::getCurrentPercent(std::string_view resName) const {
  const auto own = i->d->db["playerInfo"][resName];
  if (own.IsNumber()) return 1;
  const auto most = own["maxPoints"].n();
  return most == 0 ? 0 : float(own["curPoints"].n()) / float(most);
}

std::string ResourceTexts::getCurrentDetail(std::string_view resName) const {
  const auto own = i->d->db["playerInfo"][resName];
  const auto most = own["maxPoints"].n();
  return getNumberText(own["curPoints"].n()) + "/" + (most == 0 ? "" : getNumberText(most));
}

std::string ResourceTexts::getCurrentProduction(std::string_view resName) const {
  return getProductionText(i->production->getProduction(resName));
}

std::string ResourceTexts::getProductionText(int64_t anHour) const {
  return text("AnHour", {getNumberText(anHour)});
}

std::string ResourceTexts::getBoostTotalText(std::string_view resName) const {
  std::ostringstream percent;  // in its shortest form, such as 7.5; sums of bonuses are exact to six digits
  percent << std::setprecision(6) << i->production->getBonus(resName) * 100;
  return text("BoostInTotal", {percent.str()});
}

std::string ResourceTexts::getSCBoostText(std::string_view resName) const {
  const float share = resName == "money" ? i->bm->getMoneyPolicyBonus() : i->bm->getMaterialPolicyBonus();
  return text("SCBoost", {std::to_string(rounded(share * 100))});
}

std::string ResourceTexts::getBoostCountdownText(std::string_view resName) const {
  const auto left = (i->d->db["playerInfo"][resName]["doubleUntil"].n() - i->d->serverTime) / secondMs;
  if (left < 0) return text("NotBoosting");
  const auto part = [](int64_t number) { return std::to_string(number); };
  const auto key = resName == "timeSand"          ? "TimeSandBoost"
                   : resName == "civilizationRes" ? "Boost200"
                                                  : "Boost100";
  return text(key, {part(left / hourSeconds) + ":" + part(left % hourSeconds / minuteSeconds) + ":" +
                    part(left % minuteSeconds)});
}

std::string ResourceTexts::getResourceIcon(std::string_view resName) const {
  return pictureOf(resName, &Look::icon);
}

std::string ResourceTexts::getResChestIcon(std::string_view resName) const {
  return pictureOf(resName, &Look::chest);
}

std::string ResourceTexts::getResourceDetailTitle(std::string_view resName) const {
  return text(lookOf(resName, &Look::detailKey));
}

std::string ResourceTexts::getResourceShowName(std::string_view resName) const {
  const auto key = lookOf(resName, &Look::textKey);
  return key.empty() ? "" : text(key);
}

std::string ResourceTexts::getBankPrintTimeLeft(const XSONObject& building) const {
  const auto left = printingLeft(building, i->d->serverTime);
  if (left <= 0) return text("AlchemyInactive");
  return text("Alchemizing", {getCountdownText(left)});
}

float ResourceTexts::getBankPrintProcess(const XSONObject& building) const {
  const auto left = printingLeft(building, i->d->serverTime);
  return left <= 0 ? 1 : 1 - float(left) / float(Production::printSeconds * 1000);
}

std::string ResourceTexts::getBankPrintProduction(const XSONObject& building) const {
  const auto money = printed(*i->buildings, building);
  const auto bonus = rounded(float(money) * i->bm->getAlchemyBroBonus());
  return text("InHours", {getNumberText(money) + (bonus < 1 ? "" : "+" + getNumberText(bonus)),
                          std::to_string(Production::printSeconds / 3600)});
}

float ResourceTexts::getBankPrintProductionProcess(const XSONObject& building) const {
  const auto highest = i->d->db["Buildings"]["Bank"].Count();
  return float(printed(*i->buildings, building)) / float(i->buildings->row("Bank", highest)["print"].n());
}

}  // namespace game
