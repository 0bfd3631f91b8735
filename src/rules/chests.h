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

// The king's chests. Three kinds of battles bring one a day each, and the VIP level some. They lie in slots
// until they have been opened, one after the other, and then the player gets their content. A chest is
// identified by the number of its slot.
class Chests : public GameModule {
 public:
  int64_t getChestUnlockCount() const { return chest()["unlockedSlot"].n(); }
  int getOccupiedChestCount() const { return slots().Count(); }
  void checkChestSlotUnlock();  // after the palace or the VIP level has risen
  std::vector<King::UnlockCondition> getChestSlotUnlockConditions() const;

  // Call after a battle or a war, won or lost, with "matchChest", "campaignChest" or "worldWarChest". The
  // special chest comes after all three. When all slots are full, the source can still give its chest later
  // that day.
  void addChest(std::string_view chestType);
  std::vector<std::string> getChestAddConditions() const;  // sources that still give one today

  XSONObject operator[](int chestID) const { return slots()[chestID]; }  // no node for an empty slot
  int64_t getChestPrepareTime(int chestID) const { return slots()[chestID]["openTime"].n(); }  // seconds
  void prepareChest(int chestID);  // begins to open it, unless another one is being opened
  bool isAnyChestOpening() const;
  bool isChestOpening(int chestID) const;
  int64_t getChestOpenCountdown() const;  // milliseconds
  void gemRequestOpenChest(int chestID);  // offers to end the wait for gems

  bool anyChestReadyToActivate() const;
  bool isChestReadyToActivate(int chestID) const;
  // Gives the player the content of an opened chest, and shows it. A special chest is different: for some
  // seconds each tap claims one prize, and the rest is lost. It stays in its slot until the first tap, so
  // that nothing is lost when the game is killed before.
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
  void removeChest(int chestID);
  void removeSpecialChest();
  Prizes generateSpecialChestRewards() const;

  Prizes specialRewards_;
  bool keepsSlot_ = false;  // a special chest was opened, and keeps its place until its first prize is taken
};

}  // namespace game
