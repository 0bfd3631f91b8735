#include "server/brotherhoods.h"
#include "server/commands.h"

namespace game::server {
namespace {

// Nobody is charged, and nothing of a card is kept. Numbers that end in 0 are refused, so that both ways can
// be seen.
XSONObject purchase(Request& r) {
  auto& account = r.account();
  const auto name = r.text("pkg", 32);
  const auto package = r.world.settings["shopControl"]["treasure"][name];
  const auto order = r.body["orderID"].str("");
  if (!order.empty() && account.knows(order)) return success();
  const auto card = r.body["cardData"];
  const bool isRefused = card.exists() && card["cardNumber"].str("0").ends_with('0');
  if (!package.exists() || isRefused) throw Refused("verificationFailed");
  if (!order.empty()) account.remember(order, r.world.now());

  const auto gems = package["gem"].n();
  const auto fix = [](const std::string& key) {
    return obj({{"cmd", "dbHotfix"}, {"key", "playerInfo." + key}, {"value", true}});
  };
  r.world.mail(account, obj({{"hide", true},
                             {"rewards", obj({{"gem", gems}, {"vipPoints", gems / 10}})},
                             {"hotfix", arr({fix("firstPurchased"), fix(name + "Purchased")})}}));
  for (auto* member : r.world.brotherhoods->people(r.world.brotherhoods->of(account.ubid())))
    if (member != &account)
      r.world.mail(*member, obj({{"msgType", "BroPurchaseRewards"},
                                 {"username", account.username()},
                                 {"productID", name},
                                 {"content", account.username()},
                                 {"rewards", obj({{"gem", std::max<int64_t>(1, gems / 100)}})}}));
  return success();
}

// A player's name is his invitation code. Both sides are thanked, once an account.
XSONObject invited(Request& r) {
  const auto code = r.text("invitationCode", 64);
  auto& account = r.account();
  auto interact = account.player()["interact"];
  auto* host = r.world.accounts.byName(code);
  if (!host || host == &account || interact["invitationCode"].exists()) throw Refused("unknownCode");
  interact.SetField("invitationCode", code);
  host->player()["interact"]["invited"].IncNumber(1);
  r.world.mail(
      *host,
      obj({{"msgType", "InvitePlayer"}, {"content", account.username()}, {"rewards", obj({{"gem", 20}})}}));
  r.world.mail(
      account,
      obj({{"msgType", "AcceptInvitation"}, {"content", host->username()}, {"rewards", obj({{"gem", 20}})}}));
  return success({{"invitationCode", code}});
}

constexpr Command rows[] = {{"QorPurchase", "", purchase}, {"SetInvitation", "", invited}};

}  // namespace

std::span<const Command> shopCommands() { return rows; }

}  // namespace game::server
