#include "battle/battle_result.h"

#include "battle/modes.h"
#include "data/numbers.h"
#include "data/secrets.h"

namespace game {
namespace {

XSONObject copyWithout(const XSONObject& tree, std::initializer_list<const char*> names) {
  auto copy = tree.clone();
  for (const char* name : names) copy.RemoveField(name);
  return copy;
}

XSONObject attackerInfo(const XSONObject& attacker) {
  auto info = publicInfo(attacker["playerInfo"]);
  if (const auto brotherhood = attacker["brotherhood"]; brotherhood.exists())
    for (const char* name : {"brotherhoodName", "brotherhoodIcon", "brotherhoodNation"})
      if (brotherhood[name].exists()) info.SetField(name, brotherhood[name].str());
  return info;
}

// In a campaign, the report contains the whole record of the computer opponent.
XSONObject defenderInfo(const BattleTerms& terms) {
  auto info = publicInfo(terms.defender["playerInfo"]);
  if (terms.mode != "campaign") return info;
  auto opponent = terms.defender.clone();
  opponent.SetField("playerInfo", info);
  return opponent;
}

// The units that took part: a weakened defender fights with only a part of their units.
XSONObject unitsInField(const XSONObject& record, const Army& army) {
  auto units = record["units"].clone();
  for (UnitType type : unitTypes) units[nameOf(type)].SetField("own", 0);
  for (const Legion& legion : army.legions())
    units[legion.borrowed ? "broArmy" : nameOf(legion.unitType)].SetField("own", legion.num);
  return units;
}

struct Losses {
  int64_t value = 0, population = 0;
  XSONObject units = XSONObject::obj(), borrowed = XSONObject::obj();
};

Losses lossesOf(const Army& army, const XSONObject& unitsTable) {
  Losses losses;
  for (const Legion& legion : army.legions()) {
    (legion.borrowed ? losses.borrowed : losses.units).SetField(nameOf(legion.unitType), legion.totalLost);
    if (legion.borrowed) continue;
    losses.value += legion.worth(legion.totalLost);
    losses.population += legion.totalLost * unitPopulation(unitsTable, nameOf(legion.unitType), legion.phase);
  }
  return losses;
}

void addLosses(XSONObject& report, const Losses& losses) {
  report.SetField("warValue", losses.value);
  report.SetField("populationRelease", losses.population);
  report.SetField("unitsLost", losses.units);
}

void addDefenderLosses(XSONObject& report, const Losses& losses) {
  report.SetField("defenderWarValue", losses.value);
  report.SetField("defenderPopulationRelease", losses.population);
  report.SetField("defenderUnitsLost", losses.units);
}

// The bonuses on attack and health of each unit type, in percent.
XSONObject buffList(const Army& army) {
  auto list = XSONObject::obj();
  for (UnitType type : unitTypes) {
    const auto add = [&](const char* what, UnitAttribute attribute, float extra) {
      list.SetField(std::string(nameOf(type)) + what, rounded((army.buffs[attribute] + extra - 1) * 100));
    };
    add("AtkBuff", UnitAttribute::atk, army.atkBuffs[type]);
    add("HealthBuff", UnitAttribute::health, army.healthBuffs[type]);
  }
  return list;
}

// Builds one report member by member, in the order in which they are stored.
struct Report {
  const Battle& battle;
  const BattleStakes& stakes;
  engine::Random& chance;
  const BattleTerms& terms = battle.terms();
  XSONObject tree = XSONObject::obj();

  template <class T>
  void set(std::string_view name, T&& value) {
    tree.SetField(name, std::forward<T>(value));
  }

  void shield() {
    if (stakes.ignoreShield) set("ignoreShield", true);
  }

  void identity() {
    set("validTimestamp", terms.now + stakes.seconds * 1000);
    set("urid", engine::guid());
  }

  void honor(int stars) {
    if (!battleMode(terms.mode).movesHonour) return;
    const auto medals = [](const XSONObject& record) { return record["battles"]["gloryMedals"].n(); };
    const auto info = getBattleHonorInfo(terms.gameSettings, stakes.barrackLv, medals(terms.attacker),
                                         medals(terms.defender), stars);
    set("attackerHonorInc", stars > 0 ? info.attackWin : info.attackLose);
    set("defenderHonorInc", stars > 0 ? info.defenseLose : info.defenseWin);
  }

  BattleLoot rewards(int stars) {
    const auto loot = getBattleLootInfo(terms.gameSettings, terms.mode, terms.defender,
                                        calcArmyValue(terms.attacker), stakes.loot, stars, chance)
                          .value_or(BattleLoot{});
    set("oppLootMoney", loot.money);
    set("oppLootMoneyWithReward", loot.money + loot.honorReward);
    set("moneyLootReduce", loot.moneyReduce);
    set("oppLootMaterial", loot.material);
    set("oppLootMaterialWithReward", loot.material + loot.honorReward);
    set("materialLootReduce", loot.materialReduce);
    set("oppLootCivRes", loot.civRes);
    set("civResLootReduce", loot.civResReduce);
    set("oppLootTimeSand", 0);
    set("oppLootGem", 0);
    set("expGained", getBattleExpInfo(terms.gameSettings, terms.mode, stars));
    const bool brings = stars > 0 && battleMode(terms.mode).bringsLoot;
    set("lootScrolls", brings && stakes.scrolls ? stakes.scrolls(stars) : XSONObject::arr());
    set("lootItems", brings && stakes.items ? stakes.items(stars) : XSONObject::arr());
    return loot;
  }

  void sides() {
    set("defenderName", terms.defender["playerInfo"]["username"].str());
    set("attackerName", terms.attacker["playerInfo"]["username"].str());
    set("defenderPlayerInfo", defenderInfo(terms));
    set("attackerPlayerInfo", attackerInfo(terms.attacker));
    set("attackerUnits", unitsInField(terms.attacker, battle.attacker()));
    set("defenderUnits", unitsInField(terms.defender, battle.defender()));
    set("mode", terms.mode);
    set("oppID", stakes.oppID);
  }
};

}  // namespace

XSONObject publicInfo(const XSONObject& playerInfo) {
  auto info = copyWithout(
      playerInfo, {"king", "transactions", "dailyRewards", "dailyResourceControl", "notice", "openOrders"});
  removeSecrets(info);
  return info;
}

XSONObject buildBattleResult(const Battle& battle, const BattleStakes& stakes, engine::Random& chance,
                             bool forceThreeStars) {
  Report report{battle, stakes, chance};
  const auto& terms = report.terms;
  const Army &attacker = battle.attacker(), &defender = battle.defender();
  const int stars = forceThreeStars ? 3 : battle.stars();

  report.shield();
  report.set("attackerTotalValue", attacker.value());
  report.set("defenderTotalValue", defender.value());
  report.set("attackerLostPercentage", rounded(attacker.lostPercentage() * 100));
  report.set("defenderLostPercentage",
             std::min(rounded(defender.lostPercentage() * 100),
                      terms.gameSettings["pvpControl"]["maxSingleLostPercentage"].n()));
  const auto battles = terms.defender["battles"];
  report.set("bazinga", battles.exists() && battles["bazinga"].b(false));
  report.identity();
  report.set("stars", stars);
  if (terms.mode == "campaign") report.set("battleID", terms.defender["playerInfo"]["battleID"].str());
  report.honor(stars);
  const auto loot = report.rewards(stars);

  const auto lost = lossesOf(attacker, stakes.unitsTable),
             defenderLost = lossesOf(defender, stakes.unitsTable);
  addLosses(report.tree, lost);
  if (lost.borrowed.Count() > 0) report.set("broUnitsLost", lost.borrowed);
  addDefenderLosses(report.tree, defenderLost);
  if (defenderLost.borrowed.Count() > 0) report.set("defenderBroUnitsLost", defenderLost.borrowed);
  report.set("handled", false);
  const bool canRevenge = battleMode(terms.mode).canRevenge;
  report.set("canRevenge", canRevenge);
  if (canRevenge) report.set("broRevengeRequested", false);
  if (terms.mode == "target" && !stakes.broURID.empty()) {
    report.set("attackerUBID", stakes.ubid);
    report.set("isBroRevenge", true);
    report.set("broURID", stakes.broURID);
  }

  const int64_t revenue = loot.money + loot.material + 2 * loot.honorReward + 10 * loot.civRes;
  const int64_t relative = revenue - lost.value;
  report.set("rawRevenue", revenue);
  report.set("relativeRevenue", relative);
  report.set("revenueRatio", lost.value < 1 ? 100 : rounded(100 * (float(relative) / float(lost.value))));
  report.sides();
  if (terms.mode == "broWar" && !stakes.oppUBID.empty()) {
    report.set("ubid", stakes.ubid);
    report.set("oppUBID", stakes.oppUBID);
  }
  report.set("councilAtkBuff", std::max<int64_t>(rounded(100 * terms.bonuses.worldWarMatch), 0));
  report.set("attackerBuffList", buffList(attacker));
  report.set("defenderBuffList", buffList(defender));
  return report.tree;
}

XSONObject buildFirstBattleResult(const Battle& battle, const BattleStakes& stakes, engine::Random& chance) {
  constexpr int stars = 3;
  Report report{battle, stakes, chance};
  report.shield();
  report.identity();
  report.set("stars", stars);
  report.set("attackerHonorInc", firstBattleHonor);
  report.set("defenderHonorInc", 0);
  report.rewards(stars);
  addLosses(report.tree, {});
  addDefenderLosses(report.tree, {});
  report.set("handled", false);
  report.set("canRevenge", false);
  report.sides();
  return report.tree;
}

XSONObject getExpeditionBattleResult(const Battle& battle, const XSONObject& unitsTable) {
  auto result = XSONObject::obj({{"stars", battle.stars()}});
  addLosses(result, lossesOf(battle.attacker(), unitsTable));
  return result;
}

}  // namespace game
