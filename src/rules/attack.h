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

// What is at stake before an attack, and the attack itself. The server fights it, but for a newcomer's first,
// which his own game lets him win.
class Attack : public GameModule {
 public:
  // One battle at a time may be on its way to the server, and until its report counts, who has fallen still
  // stands in the camp. So all doors to a fight, and those by which soldiers leave the camp, ask the last
  // form before they open: it takes soldiers, too, and tells the player what is missing.
  bool canBattle() const;
  bool isBattling() const;  // on its way, or being fought
  bool checkCanBattle() const;

  bool isOpen(std::string_view mode) const;  // campaigns and wars of brotherhoods rest at times

  // Against the one on the battle screen: pays, fights, and closes the screen.
  bool attack();
  void fought(const XSONObject& challenge);  // the server did: what that counts for and brings
  void waitFor(const XSONObject& report);    // the battle runs until then
  void checkBattleStatus();                  // each frame
  bool isAttackStaminaEnough() const;
  int64_t getAttackTS() const;  // time sand that an attack takes at the player's palace level

  // What a full victory over an opponent would bring. The loot is drawn anew with each call.
  BattleHonor getBattleHonorInfo(const XSONObject& opponent) const;
  std::optional<BattleLoot> getBattleLootInfo(std::string_view mode, const XSONObject& opponent);
  int64_t getBattleExpInfo(std::string_view mode) const;

  // A battle that is fought here: what it begins with, and its report. Once finished, that counts like the
  // report of any other battle, and the server hears of it, but for campaigns. The losses are taken by the
  // report, or at once from the army alone.
  BattleTerms termsOf(std::string_view mode, const XSONObject& opponent) const;
  XSONObject resultOf(const Battle& battle, std::string_view id);
  void finishBattle(const Battle& battle, std::string_view id);
  void applyLossesToUnits(const Army& army);
  float getFTKValid() const;  // how hard a strike counts by the player's barrack

  LootControl loot;

 private:
  struct Mode;
  static const Mode& modeNamed(std::string_view name);

  DailyLoot dailyLoot(std::string_view mode, const XSONObject& opponent);
  // `seconds`: until the report counts.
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
