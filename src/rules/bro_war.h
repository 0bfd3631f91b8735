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
  // The server looks for an enemy, or has been asked to.
  bool isMatching() const;

  // Battles end ten minutes before the war does; milliseconds, below 0 afterwards.
  int64_t getBroWarCountdown() const;
  bool isBrotherhoodWarCountdownAvaiable() const { return getBroWarCountdown() > 0; }
  int64_t getChancesLeft() const;  // of the player's battles
  bool checkBroWarChance() const { return getChancesLeft() > 0; }
  bool canBattle() const;

  XSONObject getAllBroWarReports() const;  // the last one is the newest

  void startWar();   // the president's
  void askForEnd();  // the president's game sees to it that a war which is over is settled
  void tellEnd();    // how the last one ended: once, on whichever device hears of it first
  void skipOlder();  // of a brotherhood that the player has just come to, none concerned him

 private:
  static constexpr int64_t matching = 1, atWar = 2;
  int64_t getBrotherhoodWarStatus() const;
  int64_t getBroMemberHonorRank(std::string_view id) const;
  void found(BSONObject answer);
};

}  // namespace game
