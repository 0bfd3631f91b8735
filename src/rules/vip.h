#pragma once

#include <cstdint>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The player's VIP points, the level from 1 to 10 that they give, and what each level brings.
class Vip : public GameModule {
 public:
  static constexpr int highest = 10;  // of the levels

  Vip();

  int64_t getVIPPoints() const { return record()["currentPoints"].n(); }
  int getVIPLevel() const { return getVIPLevelByPoints(getVIPPoints()); }
  int getVIPLevelByPoints(int64_t points) const;
  int64_t getVIPPointsToLevel(int targetLv) const;  // that are still missing
  float getVIPProcess() const;                      // from this level to the next

  // Adds points: the player has bought gems, shared the game, or got a reward.
  void incVIPPoints(int64_t incPoints);

  // The perks of the player's VIP level; with `ByLv`, those of any level.
  int64_t getVIPShopBonus() const { return getVIPShopBonusByLv(getVIPLevel()); }
  int64_t getVIPExtraCampaign() const { return getVIPExtraCampaignByLv(getVIPLevel()); }
  int64_t getVIPBet() const { return getVIPBetByLv(getVIPLevel()); }
  int64_t getVIPShieldHour() const { return getVIPShieldHourByLv(getVIPLevel()); }
  int64_t getVIPStreakMax() const { return getVIPStreakMaxByLv(getVIPLevel()); }
  bool isVIPChatSpecial() const { return isVIPChatSpecialByLv(getVIPLevel()); }
  int64_t getVIPShopBonusByLv(int targetLv) const { return level(targetLv)["shopBonus"].n(); }
  int64_t getVIPExtraCampaignByLv(int targetLv) const { return level(targetLv)["extraCampaign"].n(); }
  int64_t getVIPBetByLv(int targetLv) const { return level(targetLv)["vipBet"].n(); }
  int64_t getVIPShieldHourByLv(int targetLv) const { return level(targetLv)["vipShield"].n(); }
  int64_t getVIPStreakMaxByLv(int targetLv) const { return level(targetLv)["streakMax"].n(); }
  bool isVIPChatSpecialByLv(int targetLv) const { return level(targetLv)["chatColor"].b(); }

  // Pays some minutes of the banks' production for battles won in a row.
  void getVIPSteakBonus();

  // Free bets in the casino; they come back after a day.
  void refreshVIPBet();
  int64_t getVIPBetLeft() const { return record()["vipBetLeft"].n(); }
  void useVIPBet();

 private:
  XSONObject record() const;
  XSONObject level(int lv) const;
  int64_t pointsOf(int lv) const { return level(lv)["points"].n(); }

  int64_t sentPoints_ = 0;  // as sent to the server last
};

}  // namespace game
