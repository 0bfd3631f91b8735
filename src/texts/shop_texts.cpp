#include "texts/shop_texts.h"

#include <iomanip>
#include <sstream>

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "data/typed_text.h"
#include "engine/device.h"
#include "engine/services.h"
#include "engine/settings.h"
#include "engine/words.h"
#include "rules/player_items.h"
#include "rules/vip.h"
#include "texts/inventory_texts.h"
#include "texts/resource_texts.h"
#include "texts/unit_texts.h"

namespace game {
namespace {

// Prices are hundredths: 499 reads 4.99, 500 reads 5.
std::string priceText(int64_t hundredths) {
  std::ostringstream amount;
  amount << std::setprecision(7) << float(hundredths) / 100;
  return amount.str();
}

}  // namespace

std::string ShopTexts::getShopItemIcon(const Good& good) const {
  if (good.category != "playerItem") return good.picture;
  if (good.package == "ShadowCard") return "illusion";
  const auto unit = unitTypeNamed(i->d->db["gameSettings"]["itemControl"][good.package]["scope"].str(""));
  return unit ? u->unitTexts->getCurrentUnitImageByType(*unit) : "unitAll";
}

std::string ShopTexts::getTitle(const Good& good) const {
  if (good.category == "shield") return text("Hours", {std::to_string(good.amount)});
  if (good.category == "playerItem") return u->inventoryTexts->getPlayerItemTitle(good.package);
  if (good.category == "playerItemV2") return text(good.package + "Title");
  return getNumberText(good.amount);
}

std::string ShopTexts::getShopItemGoodDesc(const Good& good) const {
  if (good.category == "shield") return "";
  if (good.category == "playerItem") return u->inventoryTexts->getPlayerItemDesc(good.package, true);
  if (good.category == "playerItemV2") return getPlayerItemV2Desc(good.package);
  if (good.kind == "sceptre") return text("Quality" + good.quality) + " - " + text("sceptreName");
  const auto own = good.package + "Desc";  // gem packages have a text of their own
  return hasText(own) ? text(own) : u->resourceTexts->getResourceShowName(good.kind);
}

std::string ShopTexts::getPrice(const Good& good) const {
  if (good.currency != Good::Currency::realMoney) return getNumberText(good.price);
  return good.category == "treasure" ? engine::services().purchases->price(good.package)
                                     : getShopItemDollarNr(good);
}

std::string ShopTexts::getShopItemDollarNr(const Good& good) const {
  const auto prices = i->d->db["gameSettings"]["shopControl"]["treasure"][good.package]["prices"];
  const auto forced = engine::settings().text("currencyCodeDebug"), own = engine::device().currencyCode();
  if (!forced.empty() && prices.HasField(forced)) return forced + " " + priceText(prices[forced].n());
  if (!own.empty() && prices.HasField(own))
    return engine::device().currencySymbol() + " " + priceText(prices[own].n());
  return "$ " + priceText(good.price);
}

std::string ShopTexts::getCurrencyIcon(Good::Currency currency) const {
  return currency == Good::Currency::realMoney
             ? "none"
             : u->resourceTexts->getResourceIcon(Shop::purseOf(currency).resource);
}

std::string ShopTexts::getObstacle(const Good& good) const {
  if (!good.obstacle.empty()) return text(good.obstacle);
  return i->vip->getVIPLevel() < good.vipLv ? text("VIPLv", {std::to_string(good.vipLv)}) : "";
}

std::string ShopTexts::getPlayerItemV2Desc(std::string_view package) const {
  const auto rules = i->d->db["gameSettings"]["itemControlV2"][package];
  const auto effect = getNumberText(rules["effect"].n(1));
  const auto time = getLightGreenText(engine::trimmed(getReadableTime(*i->lng, rules["time"].n(1))));
  const auto key = std::string(package) + "Desc";
  if (package.starts_with("PalacePkg")) return text(key, {getLightGreenText(text("Palace"))});
  if (package == "StaminaUnlimited" || package == "DoubleLoot") return text(key, {"[1]", time});
  if (package == "StaminaLimit") return text(key, {getLightGreenText(effect), time});
  const bool isMore = package.starts_with("Double");
  return text(key, {getLightGreenText((isMore ? "+" : "") + effect + "%"), time});
}

std::string ShopTexts::getPlayerItemV2Countdown(std::string_view package) const {
  const auto left = i->playerItems->getPlayerItemV2Countdown(package);
  return left > 0 ? getCountdownText(left) : "";
}

}  // namespace game
