#pragma once

#include <cmath>
#include <cstdint>
#include <string_view>

#include "game/hubs.h"

namespace game {

// The player's balances: money, material, time sand, knowledge, gems, honour, coins, experience. Nothing here
// saves or tells the server: most balances travel with every heartbeat. For arena coins the caller marks the
// change with `Sync::setArenaData`, and honour is counted by the server.
class Resources : public GameModule {
 public:
  // No store is filled beyond its limit.
  void incMoney(int64_t inc) { incStored(money, inc); }
  void incMaterial(int64_t inc) { incStored(material, inc); }
  void incTimeSand(int64_t inc) { incStored(timeSand, inc); }
  void incCivilizationRes(int64_t inc) { incStored(civilizationRes, inc); }
  void incGem(int64_t inc);
  void incHonor(int64_t inc);
  void incArenaCoin(int64_t inc);
  void incBroCoin(int64_t inc);  // coins for the brotherhood's shop; counts for a daily task
  void incChest(int64_t inc);
  void incExp(int64_t inc);                      // with the boost for the player's level
  void inc(std::string_view name, int64_t inc);  // "money", "timeSand", "gem", "broCoin", "chest", ...
  // Adds a prize or loot. When a store has no room for all of it, the player is told so in the next frame,
  // after the message about the prize.
  void award(std::string_view name, int64_t amount);
  void frame();

  // These pay; false, without any change, when the balance is too small. Only for things that reach the
  // server in the same heartbeat as their price. Use `Ledger::spend` for what other devices must know at
  // once, and `Ledger::order` for a command.
  bool decMoney(int64_t dec) { return pay("playerInfo.money.curPoints", dec); }
  bool decMaterial(int64_t dec) { return pay("playerInfo.material.curPoints", dec); }
  bool decTimeSand(int64_t dec) { return pay("playerInfo.timeSand.curPoints", dec); }
  bool decCivilizationRes(int64_t dec) { return pay("playerInfo.civilizationRes.curPoints", dec); }
  bool decGem(int64_t dec) { return pay("playerInfo.gem", dec); }
  bool decBroCoin(int64_t dec) { return pay("playerInfo.broCoin", dec); }
  bool decHonor(int64_t dec) { return pay("battles.gloryMedals", dec); }

  // Room left in a store; below 0 when it holds more than it should.
  int64_t resourceVacancy(std::string_view resourceType) const;
  bool hasRoomFor(std::string_view name, int64_t amount) const;  // always true for gems, coins and the like

  // The player's level by experience; the fraction is the progress to the next level.
  static float levelOf(int64_t prestige) { return std::sqrt(float(prestige) / 200.0f); }
  int getCurrentLvNumber() const;

 private:
  struct Store {
    std::string_view name, event;
    int64_t noted;  // changes from this size on are sent to analytics
  };
  static const Store money, material, timeSand, civilizationRes;

  void incStored(const Store& store, int64_t inc);
  void note(std::string_view event, int64_t inc, int64_t from) const;
  bool pay(std::string_view balance, int64_t dec);

  bool lacksRoom_ = false;  // for a prize; `frame` tells the player
};

}  // namespace game
