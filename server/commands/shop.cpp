#include "data/numbers.h"
#include "data/shop_bonus.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/brotherhoods/council.h"
#include "server/commands.h"
#include "server/sample/settings.h"

namespace game::server {
namespace {

// The gems of a package with the shop's bonus. Payment by card always includes the bonus of the VIP packages.
int64_t gemsOf(const Request& r, const std::string& name) {
  const auto info = r.account().info(), settings = r.world.settings;
  const auto level = vipLevel(info["vip"]["currentPoints"].n());
  const auto general = std::max(r.world.council->current()["current"]["shopBuff"].n(),
                                settings["vip"]["v" + std::to_string(level)]["shopBonus"].n());
  const auto gems = settings["shopControl"]["treasure"][name]["gem"].n();
  return gems +
         rounded(float(gems) * float(shopBonus(settings["shopControl"], info, general, name, true)) / 100);
}

// Charges nobody and stores nothing of a card. Numbers that end in 0 are refused, so that a refusal can be
// tried, too.
XSONObject purchase(Request& r) {
  auto& account = r.account();
  const auto name = r.text("pkg", 32);
  const auto package = r.world.settings["shopControl"]["treasure"][name];
  const auto order = r.body["orderID"].str(r.body["tokenID"].str(""));  // a token pays once
  if (!order.empty() && account.knows(order)) return success();
  const auto card = r.body["cardData"];
  const bool isRefused = card.exists() && card["cardNumber"].str("0").ends_with('0');
  if (!package.exists() || isRefused) throw Refused("verificationFailed");
  if (!order.empty()) account.remember(order, r.world.now());

  const auto gems = package["gem"].n(), given = gemsOf(r, name);
  auto fixes = arr();
  for (const auto& flag : {std::string("firstPurchased"), name + "Purchased"}) {
    account.info().SetField(flag, true);  // heartbeats do not report these
    fixes.Add(obj({{"cmd", "dbHotfix"}, {"key", "playerInfo." + flag}, {"value", true}}));
  }
  r.world.mail(
      account,
      obj({{"hide", true}, {"rewards", obj({{"gem", given}, {"vipPoints", gems}})}, {"hotfix", fixes}}));
  for (auto* member : r.world.brotherhoods->people(r.world.brotherhoods->of(account.ubid())))
    if (member != &account)
      r.world.mail(*member, obj({{"msgType", "BroPurchaseRewards"},
                                 {"username", account.username()},
                                 {"productID", name},
                                 {"content", account.username()},
                                 {"rewards", obj({{"gem", std::max<int64_t>(1, gems / 100)}})}}));
  return success();
}

constexpr Command rows[] = {{"QorPurchase", "", purchase}};

}  // namespace

std::span<const Command> shopCommands() { return rows; }

}  // namespace game::server
