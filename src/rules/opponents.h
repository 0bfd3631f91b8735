#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "data/unit_types.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Whom the player may attack. An opponent is known by his mode and id, and his record has the shape of a
// player's tree:
//
//   "normal"    players of near honour, whom the server offers for some minutes
//   "target"    one whom the player has chosen, for revenge
//   "arena"     those above him in the arena
//   "broWar"    members of the brotherhood with which his own is at war
//   "campaign"  an army of another age, by the name "ai"
//
// One of them stands on the battle screen, which opens by itself and forgets him when it closes.
class Opponents : public GameModule {
 public:
  Opponents();

  XSONObject opponent(std::string_view mode, std::string_view id) const;             // no node for nobody
  bool isOppCacheValid(std::string_view mode) const;                                 // the offer still holds
  void offer(std::string_view mode, const XSONObject& players, int64_t validUntil);  // by their ids

  // On the battle screen.
  const std::string& mode() const { return mode_; }
  const std::string& oppID() const { return oppID_; }  // empty for nobody
  XSONObject opponent() const { return opponent(mode_, oppID_); }
  void challenge(std::string_view mode, std::string_view id);
  void getNextMatch();  // another one in his place
  void attacked();      // he is not offered again
  void forget();        // all others of his offer are free for other players

  // A search for players of near honour. It costs time sand when it has found one.
  int64_t getMatchTS() const;
  bool isMatchTSEnough() const;
  void findMatch();
  bool emptyTest = false;  // it finds nobody

  // How often the player has won lately, in percent: by this, too, the server chooses whom he finds.
  int64_t getWinRate();
  void addRateBattleResult(int64_t stars);

  // One certain player, if he has no shield: who attacked the player, or a member of his brotherhood. `urid`
  // is that attack's report.
  void getTargetMatch(std::string_view id, std::string_view urid, bool forBrotherhood = false);

  // Somebody of the brotherhood with which the player's own is at war.
  void findEnemy();

  // The arena as the server last told it: arenaRank, arenaSize, matchData, validUntil. No node before that.
  const XSONObject& arenaMatchData() const { return arenaMatchData_; }
  void takeArena(const XSONObject& arena);

  // An opponent's army as he can lead it now.
  struct Defenders {
    UnitType type;
    int64_t phase, count, health, atk, stars;
    bool isBroArmy;  // lent by his brotherhood
  };
  static std::vector<Defenders> getBattleUnitsInfo(const XSONObject& opponent);

  // Some whom the server offers are played by nobody: it knows of them only what the offer says.
  static bool isInvented(std::string_view id) { return id.find("bazinga") != id.npos; }

  // His nation is at war with the player's, so there is more to loot.
  bool isNationWarTarget(const XSONObject& opponent) const;

 private:
  struct Offer {
    XSONObject players = XSONObject::obj();
    int64_t validUntil = 0;
    void take(const XSONObject& told);
  };

  void randomMatch(bool wait);
  void randomMatchCallback(BSONObject answer);
  void searched();
  bool showMatch();
  void passOver(std::string_view id);
  void unlockUnusedPlayers();
  void getTargetMatchCallback(BSONObject answer);
  void getArenaMatchCallback(BSONObject answer);
  void enemiesCallback(BSONObject answer);
  void moreEnemiesCallback(BSONObject answer);
  void takeEnemies(const BSONObject& answer);
  void showEnemy();

  std::map<std::string, Offer, std::less<>> offers_;
  XSONObject playerUnlockList_ = XSONObject::arr();  // passed over; the server may offer them to others
  XSONObject arenaMatchData_;
  std::string mode_ = "normal", oppID_;
  bool searching_ = false;  // the player waits for the server to find somebody
};

}  // namespace game
