#include "battle/rewards.h"

#include "battle/modes.h"
#include "data/numbers.h"

namespace game {
namespace {

// The fraction of a full reward for 0 to 3 stars.
using StarFactors = std::array<float, 4>;
constexpr StarFactors honorFactors{0, 0.33f, 0.67f, 1};
constexpr StarFactors expFactors{0.3f, 0.6f, 0.8f, 1};
constexpr StarFactors lootFactors{0.1f, 0.33f, 0.67f, 1};

float factorOf(const StarFactors& factors, int stars) {
  return stars >= 0 && stars < int(factors.size()) ? factors[size_t(stars)] : 0;
}

float percentOf(const XSONObject& number) { return float(number.n()) / 100; }

// The upper limit of one resource's loot: `base`, from the assumed cost of the battle, times a random factor.
int64_t revenueLimit(const XSONObject& control, float base, engine::Random& chance) {
  float bonus = 0.9f;
  if (chance.fraction() > 0.8f)
    bonus = float(double(percentOf(control["randomRevenueMax"])) * chance.fraction() + 0.9f);
  return rounded(double(base) * (double(bonus) + chance.fraction() * 0.3f));
}

// The opponent's stock of one resource.
struct Stock {
  float points;
  float left;  // fraction that may be looted: a victim of many attacks loses less
};

Stock stockOf(const XSONObject& info, std::string_view resource, std::string_view reduced, bool isTarget) {
  float left = 1;
  if (info.HasField(reduced)) {
    const float percent = percentOf(info[reduced]);
    left = std::max(isTarget ? percent : 1 - percent, 0.1f);
  }
  // The other player's client reports the stock: a debt must not be looted.
  return {float(std::max<int64_t>(info[resource]["curPoints"].n(), 0)), left};
}

int64_t shareOf(const Stock& stock, int64_t taken) {
  return stock.points == 0 ? 0 : rounded(float(taken) / stock.points * 100);
}

}  // namespace

BattleHonor getBattleHonorInfo(const XSONObject& gameSettings, int64_t barrackLv, int64_t attackerHonor,
                               int64_t defenderHonor, int stars, bool isDouble) {
  const auto control = gameSettings["pvpControl"];
  const auto setting = [&](const char* name) { return float(control[name].n()); };
  const int64_t slow = control["slowHonorLimit"].n(),
                ceiling = control["maxHonor" + std::to_string(barrackLv)].n();
  const int64_t cap = isDouble ? 60 : 30;
  const float times = isDouble ? 2 : 1, gap = float(defenderHonor - attackerHonor);

  const bool isSlow = attackerHonor > slow;
  const float winBase = isSlow ? 12 : 31 - float(attackerHonor) / setting("BWinDivisor");
  const float loseBase = isSlow ? -11 : -1 - float(attackerHonor) / setting("BLoseDivisor");
  const float loseDivisor = setting(attackerHonor < slow ? "RLoseDivisor1" : "RLoseDivisor2");
  const int64_t win = std::clamp<int64_t>(
      rounded(factorOf(honorFactors, stars) * (times * (winBase + gap / setting("RWinDivisor")))), 0, cap);

  BattleHonor honor;
  honor.attackWin = attackerHonor < ceiling ? win : 0;
  honor.attackLose = std::clamp<int64_t>(rounded(times * (loseBase + gap / loseDivisor)), -cap, -1);
  if (defenderHonor > slow) {
    honor.defenseWin = defenderHonor < ceiling ? -honor.attackLose : 0;
    honor.defenseLose = win > 1 ? -win : -1;
  } else {
    honor.defenseWin = -honor.attackLose;
    honor.defenseLose =
        std::min<int64_t>(-rounded(float(honor.attackWin) * (float(defenderHonor) / float(slow))), -1);
  }
  return honor;
}

int64_t getBattleExpInfo(const XSONObject& gameSettings, std::string_view mode, int stars) {
  const float exp = factorOf(expFactors, stars) * float(gameSettings["pvpControl"]["expPerBattle"].n());
  if (mode != "campaign") return rounded(exp);
  return rounded(exp * (float(gameSettings["constControl"]["AI_EXP_TIMES"].n(0)) / 100));
}

std::string getHonorStageNr(const XSONObject& gameSettings, int64_t honor) {
  for (const auto& [key, stage] : gameSettings["honorControl"])
    if (key.find("group") == std::string::npos && stage["min"].n() <= honor && honor <= stage["max"].n())
      return std::string(key);
  return "1";
}

std::optional<BattleLoot> getBattleLootInfo(const XSONObject& gameSettings, std::string_view mode,
                                            const XSONObject& opponent, int64_t armyValue,
                                            const DailyLoot& daily, int stars, engine::Random& chance) {
  // The limits are drawn in every mode, although some do not need them, so that a seed gives the same
  // sequence in all.
  const auto control = gameSettings["pvpControl"];
  const float factor = factorOf(lootFactors, stars);
  const float base =
      float(armyValue) * percentOf(control["assumeLost"]) * percentOf(control["rawRevenueMax"]);
  const int64_t moneyLimit = revenueLimit(control, base, chance),
                materialLimit = revenueLimit(control, base, chance);

  BattleLoot loot;
  if (mode == "arena") return loot;
  const bool isTarget = mode == "target";
  const auto stage = gameSettings["honorControl"][daily.honorStage];
  if (mode == "campaign") {
    const float worth = std::max(float(opponent["aiArmyValue"].n()) * 0.33f * 1.75f *
                                     (float(gameSettings["constControl"]["AI_RES_TIMES"].n(0)) / 100),
                                 3000.0f);
    const auto whole = [](float x) { return float(truncated(x)); };
    loot.money = rounded(daily.moneyReduce * (factor * whole(worth)));
    loot.material = rounded(daily.materialReduce * (factor * whole(worth)));
    loot.civRes = rounded(factor * whole(worth * 0.089f));
  } else if (mode == "broWar") {
    const float worth =
        factor * float(truncated(double(percentOf(control["broBattleBonus"])) * double(rounded(base))));
    loot.money = rounded(daily.moneyReduce * worth);
    loot.material = rounded(daily.materialReduce * worth);
  } else if (isRaid(mode)) {
    const auto info = opponent["playerInfo"];
    const std::string level = std::to_string(std::max<int64_t>(info["palaceLv"].n(), 1));
    float robbed = percentOf(gameSettings["resRobPercent"]["th" + level]);
    if (daily.isNationWarTarget && !isTarget)
      robbed = percentOf(gameSettings["worldWarSettings"]["nationWarBonus" + level]) + robbed;
    const float most = float(stage["limit"].n());
    const Stock money = stockOf(info, "money", "moneyLootReduce", isTarget),
                material = stockOf(info, "material", "materialLootReduce", isTarget),
                civRes = stockOf(info, "civilizationRes", "civResLootReduce", isTarget);
    const auto taken = [&](const Stock& stock, float left, int64_t limit) {
      const float wanted = left * (factor * (robbed * (stock.points * stock.left)));
      return std::min(rounded(std::min(wanted, most)), limit);
    };
    loot.money = taken(money, daily.moneyReduce, moneyLimit);
    loot.material = taken(material, daily.materialReduce, materialLimit);
    loot.civRes = rounded(
        factor * (percentOf(gameSettings["civRobPercent"]["th" + level]) * (civRes.points * civRes.left)));
    loot.moneyReduce = shareOf(money, loot.money);
    loot.materialReduce = shareOf(material, loot.material);
    loot.civResReduce = shareOf(civRes, loot.civRes);
  } else {
    return std::nullopt;
  }
  loot.honorReward = stage["reward"].n();
  return loot;
}

}  // namespace game
