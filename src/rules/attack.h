#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "battle/battle_result.h"
#include "battle/rewards.h"
#include "data/entries.h"
#include "game/hubs.h"
#include "rules/loot_control.h"

namespace game {

// Attacks on other players and armies: what is at stake, and the attack itself. The server resolves it,
// except for a new player's first attack: the client resolves that one, and the player always wins.
class Attack : public GameModule {
 public:
  // Only one attack at a time may await the server's answer, and soldiers who fell stay in the camp until the
  // battle's report takes effect. So everything that starts an attack or sends soldiers out of the camp calls
  // `checkCanBattle` first: it also requires soldiers, and tells the player what is missing.
  bool canBattle() const;
  bool isBattling() const;  // an attack awaits its answer, or is being fought
  bool checkCanBattle() const;

  bool isOpen(std::string_view mode) const;  // campaigns and brotherhood wars are closed at times

  // Attacks the opponent on the battle screen: pays, fights, and closes the screen.
  bool attack();
  void fought(const XSONObject& challenge);     // tasks, missions and coins for a fought attack
  void markBattling(const XSONObject& report);  // shows the battle as running until the report is due
  void checkBattleStatus();                     // each frame: ends a battle whose time is over
  bool isAttackStaminaEnough() const;
  int64_t getAttackTS() const;  // time sand that an attack takes at the player's palace level

  // Estimates of the gains of a full victory. The loot is drawn anew with each call.
  BattleHonor getBattleHonorInfo(const XSONObject& opponent) const;
  std::optional<BattleLoot> getBattleLootInfo(std::string_view mode, const XSONObject& opponent);
  int64_t getBattleExpInfo(std::string_view mode) const;

  // A battle that the client resolves itself: `termsOf` gives its start conditions, `resultOf` its report.
  // `finishBattle` books that report like any other, and tells the server where the mode has a command for
  // it. Losses are booked with the report; `applyLossesToUnits` books them at once, without a report.
  BattleTerms termsOf(std::string_view mode, const XSONObject& opponent) const;
  XSONObject resultOf(const Battle& battle, std::string_view id);
  void finishBattle(const Battle& battle, std::string_view id);
  void applyLossesToUnits(const Army& army);
  float getFTKValid() const;  // factor on each strike, by the level of the player's barrack

  LootControl loot;

 private:
  struct Mode;
  static const Mode& modeNamed(std::string_view name);

  DailyLoot dailyLoot(std::string_view mode, const XSONObject& opponent);
  // `seconds`: delay until the report takes effect.
  BattleStakes stakesOf(std::string_view mode, std::string_view id, const XSONObject& opponent,
                        int64_t seconds);
  void fightFirst(const std::string& id, const XSONObject& opponent);
  BSONObject challengeTo(std::string_view mode, std::string_view id, const XSONObject& opponent);
  bool send(const Mode& mode, const std::string& id, const XSONObject& opponent);
  Entries costsOf(const Mode& mode);
  Entries campaignEntries() const;
  void uploadSample();
};

}  // namespace game
