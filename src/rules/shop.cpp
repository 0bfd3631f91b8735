#include "rules/shop.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <stdexcept>

#include "data/analysis.h"
#include "data/constants.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "data/row_of.h"
#include "engine/services.h"
#include "net/remote_database_x.h"
#include "rules/council.h"
#include "rules/gem_offers.h"
#include "rules/ledger.h"
#include "rules/player_items.h"
#include "rules/resources.h"
#include "rules/rewards.h"
#include "rules/shields.h"
#include "rules/sync.h"
#include "rules/vip.h"

namespace game {
namespace {

using Currency = Good::Currency;

constexpr Shop::Purse purses[] = {
    {Currency::gem, "playerInfo.gem", "gem", "GemNotEnough"},
    {Currency::timeSand, "playerInfo.timeSand.curPoints", "timeSand", "TimeSandNotEnough"},
    {Currency::arenaCoin, "playerInfo.arena.arenaCoin", "arenaCoin", "ArenaCoinNotEnough"},
    {Currency::broCoin, "playerInfo.broCoin", "broCoin", "CoinNotEnough"}};

// Shelves whose goods are not paid with gems.
constexpr std::pair<std::string_view, Currency> currencies[] = {{"treasure", Currency::realMoney},
                                                                {"vipTreasure", Currency::realMoney},
                                                                {"shield", Currency::timeSand},
                                                                {"arena", Currency::arenaCoin},
                                                                {"brotherhood", Currency::broCoin}};

// Packages of gems that some stores sell under these names.
constexpr std::string_view storePackages[] = {"small_pkg", "mid_pkg", "big_pkg", "super_pkg"};

constexpr int64_t shieldHours[] = {2, 6, 12};

// "1.0" is version 1.
int64_t wholeVersion(std::string_view version) {
  int64_t number = 0;
  std::from_chars(version.data(), version.data() + version.size(), number);
  return number;
}

// The reward that a good for coins brings. Only the brotherhood's shelf has sceptres.
std::optional<RewardKind> soldForCoins(std::string_view kind, bool isArena) {
  using enum RewardKind;
  for (const auto sold : {money, material, timeSand, gem, civilizationRes, sceptre})
    if (kind == rowOf(rewardKindNames, sold) && (sold != sceptre || !isArena)) return sold;
  return std::nullopt;
}

void sortByOrder(std::vector<std::pair<int64_t, Good>>& goods) {
  std::ranges::stable_sort(goods, {}, [](const auto& good) { return good.first; });
}

}  // namespace

XSONObject Shop::settings(std::string_view category) const {
  const auto found = i->d->db["gameSettings"]["shopControl"][category];
  return found.exists() ? found : XSONObject::obj();
}

std::vector<Good> Shop::goods(std::string_view shelf) const {
  std::vector<Good> goods;
  if (shelf == "treasure" || shelf == "vipTreasure") addTreasures(goods, shelf == "vipTreasure");
  if (shelf == "resource") addResources(goods);
  if (shelf == "shield") addShields(goods);
  if (shelf == "arena" || shelf == "brotherhood") addForCoins(goods, shelf);
  if (shelf == "item") addItems(goods);
  for (auto& good : goods) good.shelf = shelf;
  return goods;
}

Good Shop::treasure(std::string_view package, bool isVIPOnly) const {
  const auto rules = settings("treasure")[package];
  const auto gems = rules["gem"].n();
  const float bonus = i->council->getCouncilShopBuff(package, isVIPOnly);
  return {.category = isVIPOnly ? "vipTreasure" : "treasure",
          .package = std::string(package),
          .picture = rules["icon"].str(),
          .kind = "gem",
          .amount = gems,
          .bonus = rounded(bonus * float(gems)),
          .bonusPercent = rounded(bonus * 100),
          .currency = Currency::realMoney,
          .price = rules["prices"]["USD"].n(),
          .obstacle = isVIPOnly || isListed(package) ? "" : "ShopUnavaiable"};
}

bool Shop::isListed(std::string_view package) const { return engine::services().purchases->listed(package); }

void Shop::addTreasures(std::vector<Good>& goods, bool isVIPOnly) const {
  for (const auto& package : settings("treasure").keys()) goods.push_back(treasure(package, isVIPOnly));
  if (isVIPOnly) return;
  for (const auto package : storePackages)
    if (const auto rules = settings(package); rules.HasField("gold") && isListed(package))
      goods.push_back({.category = "treasure",
                       .package = std::string(package),
                       .picture = "smallGemPkg",
                       .kind = "gem",
                       .amount = rules["gold"].n(),
                       .currency = Currency::realMoney});
}

void Shop::addResources(std::vector<Good>& goods) const {
  for (const auto& [package, rules] : settings("resource")) {
    const auto kind = rules["goodType"].str();
    const auto amount = i->gemOffers->getRefill(kind, rules["refill"].n());
    goods.push_back({.category = "resource",
                     .package = package,
                     .picture = rules["icon"].str(),
                     .kind = kind,
                     .amount = std::max<int64_t>(0, amount),
                     .price = amount < 1 ? 0 : i->gemOffers->calcResourceToGem(amount, kind),
                     .obstacle = amount < 1 ? "ResouceFull" : ""});
  }
}

void Shop::addShields(std::vector<Good>& goods) const {
  std::vector<int64_t> all(std::begin(shieldHours), std::end(shieldHours));
  if (const auto hours = i->vip->getVIPShieldHour(); hours > 0) all.push_back(hours);
  std::ranges::sort(all);
  for (const auto hours : all)
    goods.push_back({.category = "shield",
                     .package = std::to_string(hours),
                     .picture = "defend",
                     .amount = hours,
                     .currency = currencyOf("shield"),
                     .price = hours * hourSeconds});
}

void Shop::addForCoins(std::vector<Good>& goods, std::string_view category) const {
  const bool isArena = category == "arena";
  for (const auto& [package, rules] : settings(category)) {
    const auto kind = rules["goodType"].str("");
    if (!soldForCoins(kind, isArena)) continue;
    goods.push_back({.category = std::string(category),
                     .package = package,
                     .picture = rules["icon"].str(),
                     .kind = kind,
                     .quality = rules["goodQuality"].str(""),
                     .amount = rules["amount"].n(),
                     .currency = currencyOf(category),
                     .price = rules["price"].n(),
                     .obstacle = i->resources->hasRoomFor(kind, 1) ? "" : "ResouceFull"});
  }
}

// First packages that take effect at once, then items for later use, then experience.
void Shop::addItems(std::vector<Good>& goods) const {
  const auto gameSettings = i->d->db["gameSettings"];
  const auto version = wholeVersion(i->r->settings.clientVersion);
  std::vector<std::pair<int64_t, Good>> sorted;
  const auto addSorted = [&] {
    sortByOrder(sorted);
    for (auto& [order, good] : sorted) goods.push_back(std::move(good));
    sorted.clear();
  };
  for (const auto& [package, rules] : gameSettings["itemControlV2"])
    if (rules["inShop"].b(false) && rules["minVersion"].n(0) <= version &&
        i->playerItems->canActivate(package))
      sorted.emplace_back(rules["shopOrder"].n(0),
                          Good{.category = "playerItemV2",
                               .package = package,
                               .picture = package,
                               .price = i->playerItems->getPlayerItemV2SalePrice(package),
                               .fullPrice = i->playerItems->getPlayerItemV2OrigionalPrice(package),
                               .vipLv = rules["vipLv"].n(1)});
  addSorted();
  for (const auto& [item, rules] : gameSettings["itemControl"])
    if (rules["inShop"].b(false))
      sorted.emplace_back(rules["shopOrder"].n(0), Good{.category = "playerItem",
                                                        .package = item,
                                                        .picture = item,
                                                        .price = i->playerItems->getPlayerItemPrice(item)});
  addSorted();
  for (const auto& [package, rules] : settings("item"))
    if (rules["goodType"].str("") == "exp")
      goods.push_back({.category = "item",
                       .package = package,
                       .picture = rules["icon"].str(),
                       .kind = "exp",
                       .amount = rules["amount"].n(),
                       .price = rules["price"].n()});
}

const Shop::Purse& Shop::purseOf(Currency currency) { return rowOf(purses, &Purse::currency, currency); }

Currency Shop::currencyOf(std::string_view shelf) {
  const auto* found = std::ranges::find(currencies, shelf, &std::pair<std::string_view, Currency>::first);
  return found == std::end(currencies) ? Currency::gem : found->second;
}

int64_t Shop::getBalance(Currency currency) const {
  return currency == Currency::realMoney ? 0 : i->d->get(purseOf(currency).path).n();
}

bool Shop::isAffordable(const Good& good) const {
  return good.currency == Currency::realMoney || getBalance(good.currency) >= good.price;
}

bool Shop::isOnOffer(const Good& good) const {
  return std::ranges::any_of(goods(good.shelf),
                             [&](const Good& other) { return other.package == good.package; });
}

void Shop::tryBuy(const Good& good) {
  if (!good.obstacle.empty() || i->vip->getVIPLevel() < good.vipLv) return;
  if (good.category == "vipTreasure") {
    activePkgName_ = good.package;
    return u->openOver("qorPayUI");
  }
  if (good.category == "treasure")
    return engine::services().purchases->buy(good.package, [this, alive = alive()](engine::Answer answer) {
      if (alive.expired()) return;
      if (answer != engine::Answer::done) return u->say("verificationFailed", Tone::bad);
      i->sync->heartbeat();  // brings the gems
    });
  if (good.category == "resource")
    return i->gemOffers->gemRequestBuyResource(good.kind, settings("resource")[good.package]["refill"].n());
  if (!isAffordable(good)) return u->say(purseOf(good.currency).shortOf, Tone::bad);
  if (good.category == "shield")
    return u->ask(text("ShieldConfirm1",
                       {std::to_string(good.amount), std::to_string(i->shields->getCooldownHours())}) +
                      "\n" + text("ShieldConfirm2", {getNumberText(good.price)}),
                  this, [this, hours = good.amount] { i->shields->addShieldTime(hours); });
  if (good.currency == Currency::gem) return offer(good);
  const bool isArena = good.category == "arena";
  const auto kind = soldForCoins(good.kind, isArena);
  if (!kind) return;
  const Reward bought{*kind, good.amount, good.kind == "sceptre" ? "sceptre" : "", good.quality};
  auto question = i->rewards->describe(bought) + "\n";
  if (!i->resources->hasRoomFor(good.kind, good.amount)) question += text("NoRoomForAll") + "\n";
  u->ask(question + text(isArena ? "ShopArenaConfirm" : "ShopBroConfirm", {getNumberText(good.price)}), this,
         [this, good, bought] { buyForCoins(good, bought); });
}

void Shop::offer(const Good& good) {
  auto question = text(good.category == "playerItem" ? "ShopBuyItemOnly" : "ShopActivateConfirm");
  if (const auto loss = i->playerItems->getBuyWarning(good.package); !loss.empty())
    question += "\n" + text(loss);
  i->gemOffers->offer({.text = question,
                       .price = good.price,
                       .isWanted = [this, good] { return isOnOffer(good); },
                       .grant = [this, good] { give(good); }});
}

// An exception here refunds the gems.
void Shop::give(const Good& good) {
  const bool isItem = good.category == "playerItem", isExp = good.category == "item";
  if (isItem)
    i->playerItems->incCount(good.package, 1);
  else if (isExp)
    i->resources->incExp(good.amount);
  else if (!i->playerItems->activate(good.package))
    throw std::logic_error("the shop cannot give " + good.package);
  i->analysis->analysisEvent(isItem  ? "gemBuyBuffItem"
                             : isExp ? "gemBuyExp"
                                     : "gemBuyItemV2",
                             "", good.package, -good.price);
}

void Shop::buyForCoins(const Good& good, const Reward& bought) {
  if (!isOnOffer(good)) return;
  if (!i->ledger->spend({{std::string(purseOf(good.currency).path), -good.price}})) return tryBuy(good);
  i->rewards->claimReward(bought);
  i->d->syncLocalDB();
}

Shop::Treasure Shop::getTreasure() const {
  int64_t mode = 0, minVIPLv = 5;
  const auto edition = getEdition(i->d->db["gameSettings"], i->r->settings.activeGoogleInternalID);
  if (edition.exists() && edition.HasField("versions"))
    for (const auto& [none, version] : edition["versions"])
      if (version.str("") == i->r->settings.clientVersion) {
        mode = edition["payMode"].n(0);
        minVIPLv = edition["minVIPLv"].n(minVIPLv);
        break;
      }
  constexpr int64_t noOther = 999;
  if (const auto own = i->d->db["playerInfo"]["serverPayMode"].n(noOther); own != noOther) mode = own;
  constexpr Treasure forVIPs[] = {Treasure::normal, Treasure::choice, Treasure::vip, Treasure::vip};
  if (mode < 0 || mode > 3) return Treasure::none;
  return mode == 3 || i->vip->getVIPLevel() >= minVIPLv ? forVIPs[mode] : Treasure::normal;
}

}  // namespace game
