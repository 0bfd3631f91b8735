#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "data/durations.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// What the player learns for his battles: strategies, which grow step by step, one at a time, and magic,
// which helps for some hours.
class Research : public GameModule {
 public:
  // Strategies by their names: WaterBait.
  int64_t getStrategyRawStrength(std::string_view strategy) const;
  int64_t getStrategyMaxStrength(std::string_view strategy) const;
  bool isStrategyMaxStrength(std::string_view strategy) const;
  // The level of the intelligence building from which on it is open.
  int64_t getStrategyLv(std::string_view strategy) const;

  struct Step {
    int64_t material = 0, civilizationRes = 0, seconds = 0;
    bool materialCheck = false, civilizationResCheck = false;
    bool isPossible() const { return materialCheck && civilizationResCheck; }
  };
  // Nothing when there is no further.
  std::optional<Step> getStrategyUpgrade(std::string_view strategy) const;

  bool upgradeStrategy(std::string_view strategy);  // false when the player cannot, or another one grows
  bool finishStrategyUpgrading(std::string_view strategy);  // now; false when it does not grow
  void gemRequestFinishStrategyUpgrading(std::string_view strategy);
  bool isStrategyUpgrading(std::string_view strategy) const;
  int64_t getStrategyUpgradeCountdown(std::string_view strategy) const;  // milliseconds
  float getStrategyUpgradeProcess(std::string_view strategy) const;      // 0 begun .. 1 done
  bool checkStrategyUpgradeVacancy() const { return getStrategyUpgradingIndex().empty(); }
  std::string getStrategyUpgradingIndex() const;  // the one that grows; empty for none

  // Magic by its scroll: scroll4.
  int64_t getMagicCountdown(std::string_view scroll) const;  // milliseconds; 0 when it does not help
  static constexpr int64_t magicGemCost = 100;
  static constexpr int64_t magicLasts = 4 * hourMs;
  static constexpr int goldenEra = 3, lastMagic = 17;  // numbers of scrolls
  bool checkMagicGemCost() const;
  struct Spell {
    bool worked = false;
    std::string words;  // what it brings, or why it can't be used now; empty for a scroll that is no magic
  };
  Spell useMagic(std::string_view scroll);

  bool dayOrNight() const;                        // true by day, where the player is
  void sunInfo(float latitude, float longitude);  // he is there: his days are those of that place

  void frame();  // completes what is due, and ends magic

 private:
  XSONObject own(std::string_view strategy) const;
  // Which record tells how long a magic helps, and in which member.
  struct Help {
    XSONObject record;
    std::string_view end;
  };
  Help helpOf(int64_t magic) const;
};

}  // namespace game
