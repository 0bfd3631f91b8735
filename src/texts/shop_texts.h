#pragma once

#include <string>
#include <string_view>

#include "game/hubs.h"
#include "rules/shop.h"

namespace game {

// Texts and pictures of the goods in the shop.
class ShopTexts : public GameModule {
 public:
  std::string getShopItemIcon(const Good& good) const;
  std::string getTitle(const Good& good) const;  // its amount, such as 20,000, or its name
  std::string getShopItemGoodDesc(const Good& good) const;
  std::string getPrice(const Good& good) const;                // 4.99 with its currency, or 1,200
  std::string getCurrencyIcon(Good::Currency currency) const;  // "none" for real money
  std::string getObstacle(const Good& good) const;  // why the player can't buy it now; empty if they can

  std::string getPlayerItemV2Desc(std::string_view package) const;
  std::string getPlayerItemV2Countdown(std::string_view package) const;  // until its effect ends

 private:
  std::string getShopItemDollarNr(const Good& good) const;
};

}  // namespace game
