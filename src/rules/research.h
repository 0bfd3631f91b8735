#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "data/durations.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The player's research for battles: strategies, which grow step by step, one at a time, and magic, which
// lasts for some hours.
class Research : public GameModule {
 public:
  // Strategies by their names: WaterBait.
  int64_t getStrategyRawStrength(std::string_view strategy) const;
  int64_t getStrategyMaxStrength(std::string_view strategy) const;
  bool isStrategyMaxStrength(std::string_view strategy) const;
  // The level of the intelligence building that opens a strategy.
  int64_t getStrategyLv(std::string_view strategy) const;

  struct Step {
    int64_t material = 0, civilizationRes = 0, seconds = 0;
    bool materialCheck = false, civilizationResCheck = false;
    bool isPossible() const { return materialCheck && civilizationResCheck; }
  };
  // The next step of a strategy; nothing when there is none.
  std::optional<Step> getStrategyUpgrade(std::string_view strategy) const;

  bool upgradeStrategy(std::string_view strategy);  // false when the player can't, or another one is growing
  bool finishStrategyUpgrading(std::string_view strategy);  // at once; false when it isn't growing
  void gemRequestFinishStrategyUpgrading(std::string_view strategy);
  bool isStrategyUpgrading(std::string_view strategy) const;
  int64_t getStrategyUpgradeCountdown(std::string_view strategy) const;  // milliseconds
  float getStrategyUpgradeProcess(std::string_view strategy) const;      // 0 begun .. 1 done
  bool checkStrategyUpgradeVacancy() const { return getStrategyUpgradingIndex().empty(); }
  std::string getStrategyUpgradingIndex() const;  // the strategy that is growing; empty for none

  // Magic is identified by its scroll, as "scroll4".
  int64_t getMagicCountdown(std::string_view scroll) const;  // milliseconds; 0 when it isn't active
  static constexpr int64_t magicGemCost = 100;
  static constexpr int64_t magicDuration = 4 * hourMs;
  static constexpr int goldenEra = 3, lastMagic = 17;  // numbers of scrolls
  bool checkMagicGemCost() const;
  struct MagicResult {
    bool worked = false;
    std::string words;  // what it brings, or why it can't be used now; empty for a scroll that is no magic
  };
  MagicResult useMagic(std::string_view scroll);

  bool dayOrNight() const;                        // true by day, where the player is
  void sunInfo(float latitude, float longitude);  // sets the player's location, and sunrise and sunset there

  void frame();  // completes what is due, and ends magic

 private:
  XSONObject own(std::string_view strategy) const;
  // The record that says until when a magic lasts, and the member with that time.
  struct MagicEnd {
    XSONObject record;
    std::string_view end;
  };
  MagicEnd magicEndOf(int64_t magic) const;
};

}  // namespace game
