#include "rules/player_items.h"

#include <algorithm>

#include "battle/army.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "rules/buildings.h"
#include "rules/gem_offers.h"
#include "rules/rewards.h"
#include "rules/sync.h"

namespace game {

XSONObject PlayerItems::settings(std::string_view item) const {
  return i->d->db["gameSettings"]["itemControl"][item];
}

int64_t PlayerItems::getCount(std::string_view item) const {
  return i->d->db["playerInfo"]["items"][item].n(0);
}

void PlayerItems::incCount(std::string_view item, int64_t inc) {
  auto items = i->d->db["playerInfo"]["items"];
  items.AddField(item, 0);
  items[item].IncNumber(inc);
  i->sync->setPlayerItems();
}

bool PlayerItems::use(std::string_view item) {
  const auto rules = settings(item);
  const auto type = rules.exists() ? rules["type"].str() : "";
  if (getCount(item) < 1 || (type != "unitBuff" && type != "treasureBox")) return false;
  incCount(item, -1);
  if (type == "unitBuff")
    extendBuff(item);
  else
    i->rewards->claimRewards(rules["subType"].str() == "kingship" ? i->rewards->getKingAdvantageItem()
                                                                  : i->rewards->getScrollItems());
  return true;
}

void PlayerItems::extendBuff(std::string_view item) {
  auto buff = i->d->db["buff"];
  const auto from = std::max(i->d->serverTime, buff[item].n(0));
  buff.SetField(item, from + settings(item)["time"].n() * secondMs);
  i->sync->setBuff();
}

int PlayerItems::getUnitItemBuff(UnitType type, std::string_view what) const {
  const auto db = i->d->db;
  return game::getUnitItemBuff(db["buff"], db["gameSettings"], i->d->serverTime, type, what);
}

int64_t PlayerItems::getUnitItemBuffCountdown(UnitType type, std::string_view what) const {
  for (std::string_view days : {"7Day", "1Day"})
    for (std::string_view scope : {std::string_view("all"), nameOf(type)}) {
      const auto until = i->d->db["buff"][std::string(scope).append(what).append(days)].n(0);
      if (until >= i->d->serverTime) return until - i->d->serverTime;
    }
  return 0;
}

int64_t PlayerItems::getPlayerItemPrice(std::string_view item) const {
  const auto full = settings(item)["gemPrice"].n(0);
  if (full == 0) return 0;
  return std::max<int64_t>(1, rounded(float(full) / float(i->buildings->barrackLvToPalaceLv())));
}

int64_t PlayerItems::packagePrice(std::string_view package, std::string_view price) const {
  const auto rules = i->d->db["gameSettings"]["itemControlV2"][package];
  const float factor = float(i->d->db["buildings"]["palaceLv"].n() * rules["palaceRatio"].n()) / 100;
  return rounded(std::max(1.0f, factor) * float(rules[price].n()));
}

int64_t PlayerItems::getPlayerItemV2OrigionalPrice(std::string_view package) const {
  return packagePrice(package, "normalPrice");
}
int64_t PlayerItems::getPlayerItemV2SalePrice(std::string_view package) const {
  return packagePrice(package, "gemPrice");
}

int64_t PlayerItems::getPlayerItemV2Countdown(std::string_view package) const {
  return i->d->db["playerInfo"]["advancedBuff"][package].n(0) - i->d->serverTime;
}

int64_t PlayerItems::palaceLvOf(std::string_view package) {
  for (const int64_t lv : {5, 7, 9})
    if (package == "PalacePkgLv" + std::to_string(lv)) return lv;
  return 0;
}

bool PlayerItems::canActivate(std::string_view package) const {
  if (const auto lv = palaceLvOf(package); lv > 0) return i->d->db["buildings"]["palaceLv"].n() < lv;
  return std::ranges::find(advancedItems, package) != advancedItems.end();
}

std::string_view PlayerItems::getBuyWarning(std::string_view package) const {
  if (palaceLvOf(package) > 0) {
    for (const auto& [id, record] : i->buildings->all())
      if (record["type"].str() == "Palace" && record["upgrading"].b()) return "EndsPalaceUpgrade";
    return "";
  }
  const std::string name(package);  // ReduceScrollTime2 is the stronger ReduceScrollTime
  const auto other = name.ends_with('2') ? name.substr(0, name.size() - 1) : name + "2";
  return getPlayerItemV2Countdown(other) > 0 ? "StrongerCounts" : "";
}

bool PlayerItems::activate(std::string_view package) {
  if (const auto lv = palaceLvOf(package); lv > 0) return i->buildings->directUpgardePalaceToLv(lv);
  if (!canActivate(package)) return false;
  const auto time = i->d->db["gameSettings"]["itemControlV2"][package]["time"].n() * secondMs;
  auto playerInfo = i->d->db["playerInfo"];
  const auto until = std::max(i->d->serverTime, playerInfo["advancedBuff"][package].n(0)) + time;
  playerInfo["advancedBuff"].SetField(package, until);
  if (package == "DoubleGold") playerInfo["money"].SetField("doubleUntil", until);
  if (package == "DoubleMaterial") playerInfo["material"].SetField("doubleUntil", until);
  return true;
}

int64_t PlayerItems::armyPrice(int64_t armyValue, std::string_view most) const {
  const auto rules = settings("ShadowCard");
  const auto money = rounded(float(rules["gemPriceRatio"].n()) / 100 * float(armyValue));
  return std::min(i->gemOffers->calcResourceToGem(money, "money"), rules[most].n());
}

int64_t PlayerItems::getExpeditionResurrectPrice(int64_t armyValue) const {
  return armyPrice(armyValue, "gemPriceExpeditionMax");
}
int64_t PlayerItems::getWWIllusionPrice(int64_t armyValue) const {
  return armyPrice(armyValue, "gemPriceMax");
}

}  // namespace game
