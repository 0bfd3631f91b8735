#pragma once

#include <cstdint>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The war of the player's brotherhood against another one. It lasts a day, and each member may fight some
// battles in it.
class BroWar : public GameModule {
 public:
  BroWar();

  bool isBrotherhoodInWar() const { return getBrotherhoodWarStatus() == atWar; }
  // The server is looking for an enemy, or has just been asked to.
  bool isMatching() const;

  // Milliseconds left for battles, which end ten minutes before the war does; below 0 afterwards.
  int64_t getBroWarCountdown() const;
  bool isBrotherhoodWarCountdownAvaiable() const { return getBroWarCountdown() > 0; }
  int64_t getChancesLeft() const;  // battles that the player may still fight
  bool checkBroWarChance() const { return getChancesLeft() > 0; }
  bool canBattle() const;

  XSONObject getAllBroWarReports() const;  // the last one is the newest

  void startWar();         // president only
  void askToSettle();      // asks the server to settle a war that is over; president only
  void announceResult();   // tells how the last war ended, only once on all of the player's devices
  void skipEarlierWars();  // after a change of brotherhood: `announceResult` ignores earlier wars

 private:
  static constexpr int64_t matching = 1, atWar = 2;
  int64_t getBrotherhoodWarStatus() const;
  int64_t getBroMemberHonorRank(std::string_view id) const;
  void found(BSONObject answer);
};

}  // namespace game
