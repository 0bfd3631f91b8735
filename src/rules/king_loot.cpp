#include "rules/king_loot.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "data/database.h"
#include "data/durations.h"
#include "data/level_keys.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "engine/random.h"
#include "rules/king.h"
#include "rules/sync.h"
#include "rules/vip.h"

namespace game {
namespace {

constexpr int prizesOfFamily = 5;

std::string name(std::string_view before, std::string_view middle, std::string_view after = "") {
  return std::string(before).append(middle).append(after);
}

// The worth of one piece of a quality, in pieces of the lowest one, white.
int64_t worth(int quality) { return int64_t(std::pow(5, quality - 1)); }

template <class List>
auto any(const List& list, size_t size) {
  return list[engine::chance().whole(0, int64_t(size))];
}

// The part of a prize that is left when the player has won so much today; 0 once it falls below `least`.
float ratio(int64_t won, int64_t limit, float least) {
  if (won <= limit) return 1;
  const float left = limit == 0 ? 0 : 1 - float(won - limit) / float(limit);
  return left < least ? 0 : left;
}

// Splits a value at random into pieces of the five qualities.
std::array<int64_t, 5> pieces(const XSONObject& level, int64_t value) {
  constexpr int tickets = 51;
  constexpr int64_t leastWhite = 5;
  std::vector<int> lottery;
  for (int q = 1; q <= 5; ++q) lottery.insert(lottery.end(), size_t(level[qualities[size_t(q - 1)]].n()), q);
  if (lottery.empty()) lottery.push_back(1);
  std::array<int64_t, 5> drawn{}, count{};
  for (int k = 0; k < tickets; ++k) ++drawn[size_t(any(lottery, lottery.size()) - 1)];

  int64_t drawnWorth = 0;
  for (int q = 1; q <= 5; ++q) drawnWorth += worth(q) * drawn[size_t(q - 1)];
  const float unit = float(value) / float(drawnWorth);
  count[0] = std::max(leastWhite, rounded(float(drawn[0]) * unit));
  for (int q = 2; q <= 5; ++q) {
    const auto all = rounded(float(worth(q) * drawn[size_t(q - 1)]) * unit);
    count[size_t(q - 1)] = rounded(float(all) / float(worth(q)));
  }
  return count;
}

}  // namespace

// Policies and equipment each have goods of their own, and a stone for their second attribute.
struct KingLoot::Family {
  std::string_view type;  // slot type that they are for
  RewardKind goods, stone;
  std::string_view stoneID, Stone;
};
const KingLoot::Family KingLoot::families[] = {
    {"policy", RewardKind::policyItem, RewardKind::pearl, "pearl", "Pearl"},
    {"equipment", RewardKind::equipmentItem, RewardKind::obsidian, "obsidian", "Obsidian"}};

Prizes KingLoot::draw(std::string_view level) {
  const auto row = i->d->db["gameSettings"]["kingLootConfig"][level];
  Prizes prizes;
  for (const auto& family : families) {
    const auto goods = drawGoods(family, row);
    prizes.insert(prizes.end(), goods.begin(), goods.end());
  }
  addStones(prizes, row);
  addSceptres(prizes, row);
  return prizes;
}

// Five prizes: one for each quality above white that was drawn, and the rest white.
Prizes KingLoot::drawGoods(const Family& family, const XSONObject& level) {
  const float left = getGoodsRatio(family);
  const auto value = engine::chance().whole(level["minValue"].n(), level["maxValue"].n());
  const auto count = pieces(level, rounded(left * float(value)));
  const auto better = std::ranges::count_if(count.begin() + 1, count.end(), [](int64_t n) { return n > 0; });
  const auto white = prizesOfFamily - better;

  const auto ids = i->d->db["gameSettings"][name(family.type, "Config")]["itemArray"];
  const auto prize = [&](int64_t pieces, size_t quality) {
    return Reward{family.goods, pieces, any(ids, size_t(ids.Count())).str(), qualities[quality]};
  };
  Prizes prizes;
  for (int k = 0; k < white; ++k)
    prizes.push_back(prize(std::max<int64_t>(1, rounded(float(count[0]) / float(white))), 0));
  for (size_t q = 1; q < count.size(); ++q)
    if (count[q] > 0) prizes.push_back(prize(count[q], q));
  return prizes;
}

void KingLoot::addStones(Prizes& prizes, const XSONObject& level) {
  const auto& family = families[engine::chance().fraction() > 0.5 ? 0 : 1];
  const float left = getStoneRatio(family);
  const auto found =
      engine::chance().whole(level[name("min", family.Stone)].n(), level[name("max", family.Stone)].n());
  if (const auto count = rounded(left * float(found)); count > 0)
    prizes[size_t(engine::chance().whole(0, int64_t(prizes.size())))] = {family.stone, count,
                                                                         std::string(family.stoneID)};
}

void KingLoot::addSceptres(Prizes& prizes, const XSONObject& level) {
  const auto choice = level["sceptreQuality"];
  const auto quality = any(choice, size_t(choice.Count())).str();
  const auto found = engine::chance().whole(level["minSceptre"].n(), level["maxSceptre"].n());
  if (const auto count = rounded(float(found) * getSceptreRatio(quality)); count > 0)
    prizes[size_t(engine::chance().whole(0, int64_t(prizes.size())))] = {RewardKind::sceptre, count,
                                                                         "sceptre", quality};
}

int64_t KingLoot::palaceLv() const { return i->d->db["buildings"]["palaceLv"].n(); }

void KingLoot::startDay(XSONObject counters, std::string_view won, std::string_view next) {
  if (!i->d->isNewDay(counters, next)) return;
  counters.SetField(won, 0);
  counters.SetField(next, i->d->serverTime + gameDayMs);
  i->sync->setKingData();
}

// At least a tenth, so that there always are goods.
float KingLoot::getGoodsRatio(const Family& family) {
  constexpr float least = 0.1f;
  const auto won = i->d->db["playerInfo"]["king"][family.type];
  startDay(won, "dailyLoot", "nextLootReset");
  const auto limits = i->d->db["gameSettings"][name(family.type, "Config")]["dailyLootControl"];
  return std::max(least, ratio(won["dailyLoot"].n(), limits[palaceKey(palaceLv())].n(), least));
}

float KingLoot::getStoneRatio(const Family& family) {
  const auto won = i->d->db["playerInfo"]["king"][family.type];
  const auto counter = name("daily", family.Stone, "Loot");
  startDay(won, counter, name("next", family.Stone, "LootReset"));
  const auto config = i->d->db["gameSettings"][name(family.type, "Config")];
  const auto limit =
      sumForLevels(config[name(family.Stone, "DailyLootControl")], palaceLv(), i->vip->getVIPLevel());
  return limit == 0 ? 0 : ratio(won[counter].n(), limit, 0.05f);
}

// All qualities share `nextSceptreReset`, so a new day resets only the counter of the quality that is drawn
// first.
float KingLoot::getSceptreRatio(std::string_view quality) {
  const auto won = i->d->db["playerInfo"]["king"];
  const auto counter = name("dailySceptre", quality, "Loot");
  startDay(won, counter, "nextSceptreReset");
  const auto settings = i->d->db["gameSettings"], limits = settings["sceptreDailyControl"];
  const auto limit =
      limits[palaceKey(palaceLv())][quality].n() + limits[vipKey(i->vip->getVIPLevel())][quality].n();
  const bool complete =
      won[name("totalSceptre", quality, "Loot")].n() >= settings["sceptreTotalMax"][quality].n();
  return limit == 0 || complete ? 0 : ratio(won[counter].n(), limit, 0.1f);
}

void KingLoot::book(const Reward& reward) {
  auto king = i->d->db["playerInfo"]["king"];
  const auto win = [&](XSONObject stock, const std::string& good, const XSONObject& counters,
                       const std::string& counter, int64_t counted) {
    counters[counter].IncNumber(counted);
    stock.AddField(good, 0);
    stock[good].IncNumber(reward.count);
  };
  if (reward.kind == RewardKind::sceptre) {
    win(king, reward.id + reward.quality, king, name("dailySceptre", reward.quality, "Loot"), reward.count);
    king[name("totalSceptre", reward.quality, "Loot")].IncNumber(reward.count);
  }
  for (const auto& family : families) {
    const auto stock = king[name(family.type, "Items")], counters = king[family.type];
    if (reward.kind == family.goods)
      win(stock, reward.id + reward.quality, counters, "dailyLoot",
          reward.count * worth(King::qualityStrToInt(reward.quality)));
    if (reward.kind == family.stone)
      win(stock, std::string(family.stoneID), counters, name("daily", family.Stone, "Loot"), reward.count);
  }
  i->sync->setKingData();
}

}  // namespace game
