#include "rules/rewards.h"

#include <algorithm>
#include <cmath>

#include "data/analysis.h"
#include "data/database.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/log.h"
#include "engine/random.h"
#include "rules/buff_manager.h"
#include "rules/inventory.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "ui/sound.h"
#include "ui/toasts.h"

namespace game {
namespace {

// A reward that is added to a balance, and the text key of its name.
struct Balance {
  RewardKind kind;
  std::string_view textKey, name;
};
constexpr Balance balances[] = {{RewardKind::money, "Gold", "money"},
                                {RewardKind::material, "Material", "material"},
                                {RewardKind::civilizationRes, "CivPoints", "civilizationRes"},
                                {RewardKind::timeSand, "Timesand", "timeSand"},
                                {RewardKind::gem, "Gem", "gem"},
                                {RewardKind::arenaCoin, "ArenaCoin", "arenaCoin"}};

const Balance* balanceOf(RewardKind kind) {
  const auto* found = std::ranges::find(balances, kind, &Balance::kind);
  return found == std::end(balances) ? nullptr : found;
}

// Decides at random between the king's goods, and scrolls and materials.
bool goodsOfTheKing() { return engine::chance().whole(0, 100) <= 50; }

}  // namespace

Prizes Rewards::claimRewards(const Prizes& rewards) {
  Prizes booked;
  for (const auto& reward : rewards)
    engine::guarded("reward", [&] {
      if (book(reward)) booked.push_back(reward);
    });
  if (booked.empty()) return booked;
  if (onShow().empty()) onShow_.pop_front();
  onShow_.push_back(booked);
  u->sound->chestOpen();
  return booked;
}

void Rewards::close() {
  onShow_.pop_front();
  if (onShow_.empty()) onShow_.emplace_back();
}

void Rewards::claimReward(const Reward& reward) {
  if (!book(reward)) return;
  u->toasts->pushFast(text("RewardClaimMsg", {getLightGreenText(describe(reward))}));
}

bool Rewards::book(const Reward& reward) {
  const auto id = XSONObject::arr({reward.id});
  if (const auto* balance = balanceOf(reward.kind)) {
    i->resources->award(balance->name, reward.count);
    if (reward.kind == RewardKind::gem)
      i->analysis->analysisEvent("GemFromClaimRewardInXSON", "", "", reward.count);
    if (reward.kind == RewardKind::arenaCoin) i->sync->setArenaData();
    return true;
  }
  if (reward.kind == RewardKind::scroll) return i->inventory->addScroll(id) == 1;
  if (reward.kind == RewardKind::item) return i->inventory->addItem(id) == 1;
  kingLoot_.book(reward);
  return true;
}

std::string Rewards::describe(const Reward& reward) const {
  const auto count = " +" + getNumberText(reward.count);
  if (const auto* balance = balanceOf(reward.kind)) return text(balance->textKey) + count;
  const auto name = text(reward.id + "Name");
  if (reward.kind == RewardKind::scroll) return text("ScrollWon", {name});
  return reward.quality.empty() ? name + count : text("Quality" + reward.quality) + " - " + name + count;
}

std::string Rewards::getBoxLevel(bool isVIP) {
  return "star" + std::to_string(isVIP ? engine::chance().whole(3, 6) : engine::chance().whole(1, 5));
}

Prizes Rewards::getChestContent(std::string_view level) {
  return goodsOfTheKing() ? getKingAdvantageItem(level) : getScrollItems();
}

Prizes Rewards::getScrollItems() const {
  Prizes prizes(10);
  for (auto& prize : prizes) prize = getRewardItem();
  return prizes;
}

Reward Rewards::getRewardItem() const {
  if (i->d->db["buildings"]["barrackLv"].n() > 0 && engine::chance().fraction() >= 0.5)
    if (const auto items = i->inventory->getItem("", 1); items.Count() > 0)
      return {RewardKind::item, 1, items[0].str()};
  return {RewardKind::scroll, 1, i->inventory->getScroll("", 1)[0].str()};
}

Reward Rewards::getRewardResource(int64_t amount) const {
  const auto most = i->bm->getCasinoResourceFinal(amount);
  switch (engine::chance().whole(0, 4)) {
    case 0:
      return {RewardKind::money, most};
    case 1:
      return {RewardKind::material, most};
    case 2:
      return {RewardKind::civilizationRes, most / 10};
    default:
      return {RewardKind::timeSand, truncated(float(most) / 3.3f)};
  }
}

Reward Rewards::getRewardGem(int64_t amount) const {
  const auto most = std::max<int64_t>(2, rounded(std::pow(double(amount), 0.7) * 0.03));
  return {RewardKind::gem, engine::chance().whole(1, most)};
}

}  // namespace game
