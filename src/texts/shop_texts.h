#pragma once

#include <string>
#include <string_view>

#include "game/hubs.h"
#include "rules/shop.h"

namespace game {

// How the things read that the shop has on offer.
class ShopTexts : public GameModule {
 public:
  std::string getShopItemIcon(const Good& good) const;
  std::string getTitle(const Good& good) const;  // 20,000, or the name of what works by itself
  std::string getShopItemGoodDesc(const Good& good) const;
  std::string getPrice(const Good& good) const;                // 4.99 with its currency, or 1,200
  std::string getCurrencyIcon(Good::Currency currency) const;  // "none" for real money
  std::string getObstacle(const Good& good) const;  // why the player can't have it now; empty when he can

  std::string getPlayerItemV2Desc(std::string_view package) const;
  std::string getPlayerItemV2Countdown(std::string_view package) const;  // while it works

 private:
  std::string getShopItemDollarNr(const Good& good) const;
};

}  // namespace game
