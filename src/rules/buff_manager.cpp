#include "rules/buff_manager.h"

#include "data/database.h"
#include "data/durations.h"
#include "data/member_at.h"
#include "data/numbers.h"
#include "engine/log.h"
#include "rules/brotherhood.h"
#include "rules/cities.h"
#include "rules/king.h"
#include "rules/sync.h"

namespace game {
namespace {

// The bonus that a policy of the council gives while it is active. When two for the same bonus are active,
// the first in this list counts.
struct Policy {
  std::string_view bonus, policy;
};
constexpr Policy policies[] = {{"trainTime", "policy16"},
                               {"trainTime", "policy2"},
                               {"bet", "policy6"},
                               {"material", "policy10"},
                               {"money", "policy12"}};

// Names of the bonuses that the brotherhood's blessings give, from blessing 1 on.
constexpr std::string_view memberBuffs[] = {
    "alchemy",   "WaterBait", "material",     "WaterFlank",     "civilization", "FireHumanwave", "FireStorm",
    "WindBlitz", "WindMiss",  "AirDeception", "AirDistraction", "EarthAmbush",  "EarthCover"};

// The king's advantages know three groups of buildings: these two, and "civ" for all others.
struct Group {
  std::string_view building, group;
};
constexpr Group groups[] = {
    {"Bank", "resource"},      {"Treasury", "resource"}, {"Factory", "resource"},
    {"Warehouse", "resource"}, {"Barrack", "military"},  {"BlackSuite", "military"},
    {"Camp", "military"},      {"Cemetery", "military"}, {"Intelligence", "military"}};

std::string kingKey(std::string_view building, std::string_view what) {
  const auto found = std::ranges::find(groups, building, &Group::building);
  return std::string(found == std::end(groups) ? "civ" : found->group)
      .append("Building")
      .append(what)
      .append("Buff");
}

int64_t produced(int64_t times, float bonus) {
  return rounded(float(std::max<int64_t>(0, times)) * (1 + bonus));
}

}  // namespace

// Each part is guarded by itself, so that missing data in one does not stop the others.
void BuffManager::refresh() {
  engine::guarded("the king's advantages", [&] { refreshKing(); });
  engine::guarded("bonuses of the council", [&] { refreshCouncil(); });
  engine::guarded("bonus of a council seat", [&] { refreshCouncilWorldWarBuff(); });
  engine::guarded("bonuses of the brotherhood", [&] { refreshBrotherhood(); });
  engine::guarded("strategies", [&] { refreshStrategies(); });
  engine::guarded("bonuses of thrones", [&] { refreshThroneBuffs(); });
  engine::guarded("bonuses of battles", [&] { refreshBattles(); });  // last: it uses results of the others
}

// The server uses these bonuses in battles, too, so it is told of changes.
void BuffManager::refreshKing() {
  auto playerInfo = i->d->db["playerInfo"];
  kingPolicyBuff_.clear();
  for (const char* slotType : {"policy", "equipment"}) {
    const auto all = i->king->getKingAdvantageFullBuff(slotType);
    if (slotType == std::string_view("policy"))
      for (const auto& [name, bonus] : all) kingPolicyBuff_[name] = bonus.n();
    const auto member = std::string(slotType) + "Buff";
    if (const auto known = playerInfo[member]; known.exists() && known.Equals(all)) continue;
    playerInfo.SetField(member, all);
    i->sync->setKingshipBuff();
  }
}

void BuffManager::refreshCouncil() {
  council_.clear();
  const auto current = i->d->db["councils"]["current"]["policies"];
  for (const auto& [bonus, name] : policies) {
    const auto policy = current[name];
    if (policy.exists() && policy["status"].n() == 1)
      council_.try_emplace(std::string(bonus), policy["funcNum"].n());
  }
}

void BuffManager::refreshCouncilWorldWarBuff() {
  worldWar_ = i->brotherhood->isPlayerInBrotherhood()
                  ? councilSeatBonus(i->d->db["councils"], i->d->db["interact"]["ubid"].str())
                  : 0;
}

void BuffManager::refreshBrotherhood() {
  brotherhood_.clear();
  if (!i->brotherhood->isPlayerInBrotherhood()) return;
  const auto ministry = i->d->db["buildings"]["foreignMinistryLv"].n();
  const auto buffs = i->d->db["brotherhood"]["memberBuff"];
  for (size_t k = 0; k < std::size(memberBuffs); ++k) {
    const auto buff = buffs[std::to_string(k + 1)];
    if (buff.exists() && ministry >= buff["unlockForeignMinistryLv"].n())
      brotherhood_[std::string(memberBuffs[k])] = buff["factor"].n() * buff["curLv"].n();
  }
}

void BuffManager::refreshStrategies() {
  for (const auto& [name, strategy] : i->d->db["strategies"]) {
    const auto strength = rounded(float(strategy["raw"].n()) * (1 + getStrategyBroBuff(name)));
    if (auto known = strategy["strength"]; known.n() != strength) {
      known.SetNumber(strength);
      i->sync->setStrategy();
    }
  }
}

void BuffManager::refreshThroneBuffs() {
  throneBuff_.clear();
  for (const auto& [throne, position] : i->d->db["playerInfo"]["thronePositions"]) {
    const auto brings = memberIfThere(i->d->db, "gameSettings.RTSPositions." + position.str(""));
    if (!brings.exists()) continue;
    for (const auto& [bonus, percent] : brings) throneBuff_[bonus] = thronePercent(percent.n());
  }
}

void BuffManager::refreshBattles() {
  battles_ = {.worldWarMatch = getWorldWarMatchBuff(),
              .throneAtk = getThroneAtkBuff(),
              .throneHealth = getThroneHealthBuff()};
  addEquipmentBonus(battles_, i->d->db["gameSettings"], i->d->db["playerInfo"]);
  i->cities->addBonuses(battles_);
}

int64_t BuffManager::getUnitBuff(UnitType type, UnitAttribute attribute, int64_t rawValue) const {
  const auto share = [&](int percent) { return rounded(float(rawValue) * (float(percent) / 100)); };
  if (attribute == UnitAttribute::atk)
    return share(battles_.cityAtk[type]) + share(battles_.equipmentAtk[type]);
  if (attribute != UnitAttribute::health) return 0;
  return share(battles_.cityHealth[type]) + share(battles_.equipmentHealth[type]);
}

float BuffManager::getWorldWarMatchBuff() const { return matchBonus(worldWar_); }

int64_t BuffManager::value(const Bonuses& bonuses, std::string_view name) {
  const auto found = bonuses.find(name);
  return found == bonuses.end() ? 0 : found->second;
}

// Never below 0, or the player would be paid for buying.
float BuffManager::kingFactor(std::string_view name) const {
  return std::max(0.0f, 1 - percent(kingPolicyBuff_, name));
}

// The effect of a package from the shop, in percent; 0 when it is not active.
int64_t BuffManager::packageEffect(const std::string& package) const {
  const bool runs = i->d->db["playerInfo"]["advancedBuff"][package].n(0) >= i->d->serverTime;
  return runs ? i->d->db["gameSettings"]["itemControlV2"][package]["effect"].n() : 0;
}

// While the stronger package, with a 2 behind its name, is active, it counts in place of the other.
float BuffManager::packageFactor(const std::string& package) const {
  const auto better = packageEffect(package + "2");
  return 1 - float(better > 0 ? better : packageEffect(package)) / 100;
}

float BuffManager::getDoubling(std::string_view resource) const {
  const auto until = i->d->db["playerInfo"][resource]["doubleUntil"].n();
  if ((until - i->d->serverTime) / 1000 < 0) return 0;
  return resource == "timeSand" || resource == "civilizationRes" ? 2 : 1;
}

float BuffManager::getTrainTimeFactor() const {
  return std::max(0.0f,
                  1 - std::max(percent(council_, "trainTime"), percent(kingPolicyBuff_, "trainTSBuff")));
}

int64_t BuffManager::getReducedTrainTime(int64_t timeSand) const {
  const float factor = getTrainTimeFactor();
  if (factor == 1) return timeSand;
  return factor == 0 || timeSand == 0 ? 0 : std::max<int64_t>(1, rounded(float(timeSand) * factor));
}

float BuffManager::getUpgradeResourceFactor(std::string_view building) const {
  return kingFactor(kingKey(building, "Res"));
}

float BuffManager::getUpgradeTimeFactor(std::string_view building) const {
  const auto less = packageEffect("ReduceBuildingTime");
  return std::max(0.0f, 1 - percent(kingPolicyBuff_, kingKey(building, "Time")) - float(less) / 100);
}

float BuffManager::getFactoryBuffTotal() const {
  return percent(council_, "material") + getDoubling("material") + brotherhood("material") +
         percent(kingPolicyBuff_, "materialBuff") + getThroneMaterialBuff();
}

float BuffManager::getBankBuffTotal() const {
  return percent(council_, "money") + getDoubling("money") + percent(kingPolicyBuff_, "moneyBuff") +
         getThroneMoneyBuff();
}

float BuffManager::getEvolutionLabBuffTotal() const {
  return getDoubling("civilizationRes") + brotherhood("civilization") +
         percent(kingPolicyBuff_, "civResBuff") + getThroneCivilizationResBuff();
}

int64_t BuffManager::getMaterialProduced(int64_t from, int64_t to) const {
  return produced((to - from) / minuteMs, getFactoryBuffTotal());
}
int64_t BuffManager::getMoneyProduced(int64_t from, int64_t to) const {
  return produced((to - from) / minuteMs, getBankBuffTotal());
}
int64_t BuffManager::getCivilizationResProduced(int64_t from, int64_t to) const {
  return produced((to - from) / minuteMs, getEvolutionLabBuffTotal());
}
int64_t BuffManager::getTimeSandProduced(int64_t from, int64_t to) const {
  return produced((to - from) / 1000, getPalaceBuffTotal());
}

int64_t BuffManager::getCasinoResourceFinal(int64_t reward) const {
  return rounded(float(reward) * (1 + getBetPolicyBonus()));
}

}  // namespace game
