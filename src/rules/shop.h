#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// A thing that the shop offers, as it is at this moment. The card, the question to the player and the
// purchase all use this record.
struct Good {
  enum class Currency : uint8_t { realMoney, gem, timeSand, arenaCoin, broCoin };

  // The category decides the texts, and how the good is bought: "treasure", "vipTreasure", "resource",
  // "shield", "arena", "brotherhood", "playerItem" (used later), "playerItemV2" (takes effect at once) or
  // "item".
  std::string category, package;
  std::string shelf = {};  // the part of the shop that lists it
  std::string picture = "none";
  std::string kind = {}, quality = {};  // "gem", "money", "exp" ...; empty for shields and player items
  int64_t amount = 1, bonus = 0;        // amount of that kind, and what comes on top
  int64_t bonusPercent = 0;
  Currency currency = Currency::gem;
  int64_t price = 0, fullPrice = 0;  // `fullPrice`: before a discount, where there may be one
  std::string obstacle = {};         // text key of the reason why nobody can buy it now
  int64_t vipLv = 1;                 // needed to buy it
};

// All that the player can buy, except buildings: gems for money, and other goods for gems, time sand, and the
// coins of the arena and the brotherhood.
//
//   for (const auto& good : i->shop->goods("arena")) ...
//   i->shop->tryBuy(good);
class Shop : public GameModule {
 public:
  // The goods on a shelf: "treasure" and "vipTreasure" (gems), "resource", "shield", "arena", "brotherhood"
  // or "item".
  std::vector<Good> goods(std::string_view shelf) const;
  // One package of gems, as the player would buy it by card.
  Good vipTreasure(std::string_view package) const { return treasure(package, true); }

  // Asks the player, and sells the good when they agree. Tells a player who can't pay.
  void tryBuy(const Good& good);
  // A currency: the path of the player's balance, the resource with the same picture, and the text key for a
  // player who has too little.
  struct Purse {
    Good::Currency currency;
    std::string_view path, resource, shortOf;
  };
  static const Purse& purseOf(Good::Currency currency);      // throws for real money
  static Good::Currency currencyOf(std::string_view shelf);  // that most goods on it cost
  int64_t getBalance(Good::Currency currency) const;
  bool isAffordable(const Good& good) const;  // always, for real money

  // Where this player can buy gems: in the system's store (`normal`), by card (`vip`), in both (`choice`) or
  // nowhere. The server's settings decide this for each edition of the game, or for a single player.
  enum class Treasure : uint8_t { none, normal, vip, choice };
  Treasure getTreasure() const;

  // The package that the player wants to pay by card, for the payment form.
  const std::string& activePkgName() const { return activePkgName_; }

 private:
  XSONObject settings(std::string_view category) const;
  Good treasure(std::string_view package, bool isVIPOnly) const;
  void addTreasures(std::vector<Good>& goods, bool isVIPOnly) const;
  void addResources(std::vector<Good>& goods) const;
  void addShields(std::vector<Good>& goods) const;
  void addForCoins(std::vector<Good>& goods, std::string_view category) const;
  void addItems(std::vector<Good>& goods) const;
  bool isListed(std::string_view package) const;
  bool isOnOffer(const Good& good) const;

  void offer(const Good& good);
  void give(const Good& good);
  void buyForCoins(const Good& good, const struct Reward& bought);

  std::string activePkgName_;
};

}  // namespace game
