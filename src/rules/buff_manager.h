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

// All bonuses of the player: of the council, his brotherhood, his king's advantages and the thrones that he
// holds. A bonus is a fraction (0.25 is a quarter more), a factor is what is left of a cost (0.8 is a fifth
// less).
class BuffManager : public GameModule {
 public:
  void refresh();  // when something new is known, and every few seconds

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

  // How much more than its table says a kind of building produces.
  float getFactoryBuffTotal() const;
  float getBankBuffTotal() const;
  float getEvolutionLabBuffTotal() const;
  float getPalaceBuffTotal() const { return getDoubling("timeSand"); }
  float getMaterialPolicyBonus() const { return percent(council_, "material"); }  // the council's share of it
  float getMoneyPolicyBonus() const { return percent(council_, "money"); }
  bool hasMaterialPolicyBonus() const { return getMaterialPolicyBonus() > 0; }
  bool hasMoneyPolicyBonus() const { return getMoneyPolicyBonus() > 0; }
  // What a doubling that the player bought adds now; time sand and civilization resources come three times.
  float getDoubling(std::string_view resource) const;

  // How often its production fell due between two times (milliseconds), with the bonuses of now.
  int64_t getMaterialProduced(int64_t from, int64_t to) const;
  int64_t getMoneyProduced(int64_t from, int64_t to) const;
  int64_t getCivilizationResProduced(int64_t from, int64_t to) const;
  int64_t getTimeSandProduced(int64_t from, int64_t to) const;

  // The casino
  float getBetPolicyBonus() const { return percent(council_, "bet"); }
  int64_t getCasinoResourceFinal(int64_t reward) const;

  // What an activation of a scroll, and time sand for a world war, cost less.
  float getScrollActTimeBuff() const { return packageFactor("ReduceScrollTime"); }
  float getWWTSBuff() const { return packageFactor("ReduceWWTS"); }

  // What held cities and the king's equipment add to an attribute of the player's units.
  int64_t getUnitBuff(UnitType type, UnitAttribute attribute, int64_t rawValue) const;
  const BattleBonuses& getBattleBonuses() const { return battles_; }  // all that he attacks with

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
  int64_t worldWar_ = 0;                           // too
  BattleBonuses battles_;
};

}  // namespace game
