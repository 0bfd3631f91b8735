#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"
#include "rules/king.h"
#include "rules/reward.h"

namespace game {

// The king's chests. Battles, wars and the VIP level bring them, each source one a day; they lie in slots
// until they have been opened, one after the other, and then their content is the player's. A chest is known
// by the number of its slot.
class Chests : public GameModule {
 public:
  int64_t getChestUnlockCount() const { return chest()["unlockedSlot"].n(); }
  int getOccupiedChestCount() const { return slots().Count(); }
  void checkChestSlotUnlock();  // after the palace or the VIP level has risen
  std::vector<King::UnlockCondition> getChestSlotUnlockConditions() const;

  // A battle or a war has ended, whoever won: "matchChest", "campaignChest", "worldWarChest". The special
  // chest comes after all three. With all slots full the source keeps its chest for later.
  void addChest(std::string_view chestType);
  std::vector<std::string> getChestAddConditions() const;  // sources that still give one today

  XSONObject operator[](int chestID) const { return slots()[chestID]; }  // no node for an empty slot
  int64_t getChestPrepareTime(int chestID) const { return slots()[chestID]["openTime"].n(); }  // seconds
  void prepareChest(int chestID);  // begins to open it, unless another one is being opened
  bool isAnyChestOpening() const;
  bool isChestOpening(int chestID) const;
  int64_t getChestOpenCountdown() const;  // milliseconds
  void gemRequestOpenChest(int chestID);  // at once

  bool anyChestReadyToActivate() const;
  bool isChestReadyToActivate(int chestID) const;
  // Its content is booked and shown. A special chest only bursts: each tap in the seconds that follow claims
  // one prize, and the rest is lost. Until the first tap it lies there: a game that is killed costs nothing.
  void activateChest(int chestID);
  int64_t getSpecialChestSeconds() const;
  const Prizes& specialChestRewards() const { return specialRewards_; }
  void claimSpecialChestRewards();
  void resetSpecialChestRewards();

  void checkChestOpenProcess();  // each second

 private:
  XSONObject chest() const;
  XSONObject slots() const { return chest()["slotData"]; }
  XSONObject settings() const;
  void startDay();
  bool takeSource(std::string_view chestType);
  void endOpening();
  void takeAway(int chestID);
  void takeAwayBurst();
  Prizes generateSpecialChestRewards() const;

  Prizes specialRewards_;
  bool hasBurst_ = false;  // a special chest was opened, and keeps its place until its first prize is taken
};

}  // namespace game
