#include "rules/casino.h"

#include <algorithm>
#include <cmath>

#include "data/analysis.h"
#include "data/daily_tasks.h"
#include "data/database.h"
#include "data/numbers.h"
#include "data/row_of.h"
#include "engine/random.h"
#include "rules/attack.h"
#include "rules/buff_manager.h"
#include "rules/buildings.h"
#include "rules/ledger.h"
#include "rules/missions.h"
#include "rules/rewards.h"
#include "rules/tasks.h"
#include "rules/vip.h"

namespace game {

struct Casino::Terms {
  Bet bet;
  std::string_view totals;  // member of the section "bet" that sums up stakes and wins
  int draws, prices;
  double winFrom;          // a smaller random number brings a scroll or a material, others a resource
  double least, most;      // range of the prize, as a multiple of the win that is counted
  std::string_view daily;  // the daily task and the council's mission that the bet counts for
  std::string_view mission;
  std::string_view event, priceEvent;
};

const Casino::Terms& Casino::termsOf(Bet bet) {
  static constexpr Terms all[] = {
      {Bet::goldOnce, "goldBet", 1, 1, 0.5, 1, 1, daily::betMoney, "gold", "GoldBetOnce", ""},
      {Bet::goldTenTimes, "goldBet", 10, 9, 0.7, 1, 1, daily::betMoney, "gold", "GoldBetTenTimes", ""},
      {Bet::gemOnce, "gemBet", 1, 1, 0.7, 1, 2, daily::betGems, "gem", "GemBetOnce", "gemBetOnce"},
      {Bet::gemTenTimes, "gemBet", 10, 9, 0.9, 2, 3, daily::betGems, "gem", "GemBetTenTimes", "gemBetTen"},
      {Bet::vip, "gemBet", 10, 0, 0.9, 2, 3, "", "", "VIPBetUse", ""}};
  return rowOf(all, &Terms::bet, bet);
}

bool Casino::isGold(Bet bet) const { return termsOf(bet).totals == "goldBet"; }

int64_t Casino::priceOfOne(const Terms& terms) const {
  const auto control = i->d->db["gameSettings"]["betControl"];
  return control[terms.totals == "goldBet" ? "goldControl" : "gemControl"]
                [std::to_string(i->buildings->barrackLvToPalaceLv())]
                    .n();
}

int64_t Casino::getPrice(Bet bet) const {
  const auto& terms = termsOf(bet);
  return terms.prices * priceOfOne(terms);
}

bool Casino::isPossible(Bet bet) const {
  if (bet == Bet::vip) return i->vip->getVIPBetLeft() > 0;
  const auto info = i->d->db["playerInfo"];
  return (isGold(bet) ? info["money"]["curPoints"] : info["gem"]).n() >= getPrice(bet);
}

bool Casino::play(Bet bet) {
  if (!isPossible(bet)) return false;
  const auto& terms = termsOf(bet);
  const bool gold = isGold(bet), isFree = bet == Bet::vip;
  const auto price = getPrice(bet), one = priceOfOne(terms);
  // The stake of a gem bet, converted to an amount of a resource.
  const auto stake = gold ? one : truncated(std::pow(float(one) * 33.3f, 1.43f));

  const auto totals = i->d->db["bet"][terms.totals];
  const auto staked = totals["inputSum"].n(), won = totals["outputSum"].n();
  auto in = staked, out = won;
  auto& chance = engine::chance();
  Prizes prizes;
  for (int k = 0; k < terms.draws; ++k) {
    const bool isWin = chance.fraction() >= terms.winFrom;
    const double factor = double(in - out) / double(in + 1) + chance.between(0.5, 1.5);
    const auto win = std::max<int64_t>(1, truncated(factor * double(stake)));
    prizes.push_back(isWin ? resource(truncated(chance.between(terms.least, terms.most) * double(win)), gold)
                           : i->rewards->getRewardItem());
    if (isFree) continue;  // free bets don't count in the totals, tasks and missions
    in += stake;
    out += isWin ? win : stake;
  }

  const auto section = "bet." + std::string(terms.totals);
  i->ledger->spend({{gold ? "playerInfo.money.curPoints" : "playerInfo.gem", -price},
                    {section + ".inputSum", in - staked},
                    {section + ".outputSum", out - won}});
  if (isFree) {
    i->vip->useVIPBet();
    i->vip->refreshVIPBet();  // a new day may have begun while the player was betting
  } else {
    i->missions->addBetMissionPoints(terms.mission, terms.draws);
    i->tasks->setDailyTaskNumber(terms.daily, 1);
  }
  i->rewards->claimRewards(prizes);
  i->d->syncLocalDB();
  i->analysis->analysisEvent(terms.event, "", "", 1);
  if (!terms.priceEvent.empty()) i->analysis->analysisEvent(terms.priceEvent, "", "", -price);
  return true;
}

// More valuable resources come in smaller amounts. In bets for money, time sand is reduced after the player
// has won much of it today.
Reward Casino::resource(int64_t amount, bool isGold) {
  const auto control = i->d->db["gameSettings"]["betControl"];
  const auto sandFrom = double(control[isGold ? "goldTsThres" : "gemTsThres"].n()) / 100;
  const auto drawn = engine::chance().fraction();
  const auto most = i->bm->getCasinoResourceFinal(amount);
  const auto atLeastOne = [](int64_t number) { return std::max<int64_t>(1, number); };
  if (drawn >= sandFrom) {
    if (!isGold) return {RewardKind::timeSand, atLeastOne(truncated(double(most) / 3.3))};
    auto& loot = i->attack->loot;
    const auto full = truncated(double(most) / 6.8);
    const auto sand = atLeastOne(truncated(float(full) * loot.getTimeSandReduce()));
    loot.addLootTimeSandStat(sand);
    return {RewardKind::timeSand, sand};
  }
  if (drawn < 0.3) return {RewardKind::money, most};
  if (drawn < 0.7) return {RewardKind::material, most};
  return {RewardKind::civilizationRes, atLeastOne(most / 10)};
}

}  // namespace game
