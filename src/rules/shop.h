#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// A thing on offer as it stands at this moment. Its card shows it, the question asks by it, and the purchase
// books it.
struct Good {
  enum class Currency : uint8_t { realMoney, gem, timeSand, arenaCoin, broCoin };

  // What it is, by which texts and purchase go: "treasure", "vipTreasure", "resource", "shield", "arena",
  // "brotherhood", "playerItem" (waits until it is used), "playerItemV2" (works at once) or "item".
  std::string category, package;
  std::string shelf = {};  // on which the shop shows it
  std::string picture = "none";
  std::string kind = {}, quality = {};  // "gem", "money", "exp", "sceptre" ...; none for what works by itself
  int64_t amount = 1, bonus = 0;        // of that kind, and so much on top
  int64_t bonusPercent = 0;
  Currency currency = Currency::gem;
  int64_t price = 0, fullPrice = 0;  // the second where it has been lowered
  std::string obstacle = {};         // key of the reason why nobody can have it now
  int64_t vipLv = 1;                 // from which on the player can
};

// All that the player can buy but buildings: gems for money, and the other goods for gems, time sand and the
// coins of arena and brotherhood.
//
//   for (const auto& good : i->shop->goods("arena")) ...
//   i->shop->tryBuy(good);
class Shop : public GameModule {
 public:
  // What stands on a shelf: "treasure" and "vipTreasure" (gems), "resource", "shield", "arena", "brotherhood"
  // or "item".
  std::vector<Good> goods(std::string_view shelf) const;
  // One package of gems, as the player would buy it by card.
  Good vipTreasure(std::string_view package) const { return treasure(package, true); }

  // Asks the player, and sells him the thing as it is when he agrees. Who can't pay is told so.
  void tryBuy(const Good& good);
  // Where the player has a currency, the resource whose picture it has, and what is said to whom has too
  // little.
  struct Purse {
    Good::Currency currency;
    std::string_view path, resource, shortOf;
  };
  static const Purse& purseOf(Good::Currency currency);      // none for real money
  static Good::Currency currencyOf(std::string_view shelf);  // most goods there cost it
  int64_t getBalance(Good::Currency currency) const;
  bool isAffordable(const Good& good) const;  // always, for real money

  // Where this player buys his gems: in the store of his system, by card, as he likes, or not at all. The
  // makers of the game decide it for each edition, and for single players.
  enum class Treasure : uint8_t { none, normal, vip, choice };
  Treasure getTreasure() const;

  // The package that the player wants to pay by card; the form goes by it.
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
