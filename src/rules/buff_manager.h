#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "battle/bonuses.h"
#include "data/unit_types.h"
#include "game/hubs.h"

namespace game {

// All bonuses of the player: from the council, the brotherhood, the king's advantages, positions at thrones,
// held cities and packages from the shop. A bonus is a fraction (0.25 is a quarter more), a factor is what is
// left of a cost (0.8 is a fifth less).
class BuffManager : public GameModule {
 public:
  void refresh();  // after a change that may affect bonuses, and every few seconds

  // Training
  float getTrainMoneyFactor() const { return kingFactor("trainMoneyBuff"); }
  float getTrainTimeFactor() const;
  int64_t getReducedTrainTime(int64_t timeSand) const;

  // Spies, research and printing
  float getSpyTrainTimeFactor() const { return kingFactor("trainSpyTSBuff"); }
  float getSpyTrainMaterialFactor() const { return kingFactor("trainSpyMaterialBuff"); }
  float getSpyMarchTimeFactor() const { return kingFactor("spyMarchTimeBuff"); }
  float getEvolveTimeFactor() const { return kingFactor("evolveTimeBuff"); }
  float getAlchemyTimeFactor() const { return kingFactor("alchemyTimeBuff"); }
  float getAlchemyBroBonus() const { return brotherhood("alchemy"); }
  float getStrategyBroBuff(std::string_view strategy) const { return brotherhood(strategy); }

  // Buildings, by the name of their kind
  float getUpgradeResourceFactor(std::string_view building) const;
  float getUpgradeTimeFactor(std::string_view building) const;

  // Bonus on the production of a kind of building.
  float getFactoryBuffTotal() const;
  float getBankBuffTotal() const;
  float getEvolutionLabBuffTotal() const;
  float getPalaceBuffTotal() const { return getDoubling("timeSand"); }
  float getMaterialPolicyBonus() const { return percent(council_, "material"); }  // the council's part alone
  float getMoneyPolicyBonus() const { return percent(council_, "money"); }
  bool hasMaterialPolicyBonus() const { return getMaterialPolicyBonus() > 0; }
  bool hasMoneyPolicyBonus() const { return getMoneyPolicyBonus() > 0; }
  // Bonus of a doubling that the player bought, 0 when it has ended. It triples time sand and knowledge.
  float getDoubling(std::string_view resource) const;

  // How many payments fell due between two times (milliseconds), increased by the current bonuses.
  int64_t getMaterialProduced(int64_t from, int64_t to) const;
  int64_t getMoneyProduced(int64_t from, int64_t to) const;
  int64_t getCivilizationResProduced(int64_t from, int64_t to) const;
  int64_t getTimeSandProduced(int64_t from, int64_t to) const;

  // The casino
  float getBetPolicyBonus() const { return percent(council_, "bet"); }
  int64_t getCasinoResourceFinal(int64_t reward) const;

  // Factors on the duration of a scroll's activation, and on the time sand for attacks in the world war.
  float getScrollActTimeBuff() const { return packageFactor("ReduceScrollTime"); }
  float getWWTSBuff() const { return packageFactor("ReduceWWTS"); }

  // The bonus of held cities and the king's equipment on an attribute of the player's units.
  int64_t getUnitBuff(UnitType type, UnitAttribute attribute, int64_t rawValue) const;
  const BattleBonuses& getBattleBonuses() const { return battles_; }  // all bonuses of the player's attacks

  // Wars: a seat in the council, and thrones of the world map
  float getWorldWarBuff() const { return float(worldWar_) / 10'000; }
  float getWorldWarMatchBuff() const;
  float getThroneAtkBuff() const { return percent(throneBuff_, "atk"); }
  float getThroneHealthBuff() const { return percent(throneBuff_, "hp"); }
  float getThroneMaterialBuff() const { return percent(throneBuff_, "material"); }
  float getThroneMoneyBuff() const { return percent(throneBuff_, "money"); }
  float getThroneCivilizationResBuff() const { return percent(throneBuff_, "civilizationRes"); }

 private:
  using Bonuses = std::map<std::string, int64_t, std::less<>>;

  void refreshKing();
  void refreshCouncil();
  void refreshCouncilWorldWarBuff();
  void refreshBrotherhood();
  void refreshStrategies();
  void refreshThroneBuffs();
  void refreshBattles();

  static int64_t value(const Bonuses& bonuses, std::string_view name);
  static float percent(const Bonuses& bonuses, std::string_view name) {
    return float(value(bonuses, name)) / 100;
  }
  float brotherhood(std::string_view name) const { return float(value(brotherhood_, name)) / 10'000; }
  float kingFactor(std::string_view name) const;
  int64_t packageEffect(const std::string& package) const;
  float packageFactor(const std::string& package) const;

  Bonuses council_, throneBuff_, kingPolicyBuff_;  // whole percents
  Bonuses brotherhood_;                            // hundredths of a percent
  int64_t worldWar_ = 0;                           // hundredths of a percent, too
  BattleBonuses battles_;
};

}  // namespace game
