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

// Opponents that the player can attack. An opponent is identified by a battle mode and an id, and its record
// has the form of a player's tree:
//
//   "normal"    players of similar honour, whom the server offers for some minutes
//   "target"    one certain player, for revenge
//   "arena"     players above the player in the arena
//   "broWar"    members of the brotherhood with which the player's own is at war
//   "campaign"  an army of another age, with the id "ai"
//
// The battle screen shows one opponent: `challenge` opens it, and closing it forgets the opponent.
class Opponents : public GameModule {
 public:
  Opponents();

  XSONObject opponent(std::string_view mode, std::string_view id) const;  // no node for an unknown id
  bool isOppCacheValid(std::string_view mode) const;                      // the server's offer is still valid
  void offer(std::string_view mode, const XSONObject& players, int64_t validUntil);  // records by their ids

  // The opponent on the battle screen.
  const std::string& mode() const { return mode_; }
  const std::string& oppID() const { return oppID_; }  // empty for none
  XSONObject opponent() const { return opponent(mode_, oppID_); }
  void challenge(std::string_view mode, std::string_view id);
  void getNextMatch();  // shows the next opponent; in a war it may be the same one again
  void attacked();      // after an attack: this opponent is not offered again
  void forget();        // drops the opponent, and releases the other offered players

  // A search for players of similar honour. It costs time sand only when it finds somebody.
  int64_t getMatchTS() const;
  bool isMatchTSEnough() const;
  void findMatch();
  bool emptyTest = false;  // for tests: no search finds anybody

  // How many of the last battles the player has won, in percent; 65 until there are ten results. It is sent
  // with each search for opponents.
  int64_t getWinRate();
  void addRateBattleResult(int64_t stars);

  // Asks for one certain player, who must have no shield: revenge for an attack on the player, or on a member
  // of the player's brotherhood. `urid` is the id of that attack's report.
  void getTargetMatch(std::string_view id, std::string_view urid, bool forBrotherhood = false);

  // Finds a member of the brotherhood with which the player's own is at war.
  void findEnemy();

  // The arena as the server sent it last: arenaRank, arenaSize, matchData, validUntil. No node before that.
  const XSONObject& arenaMatchData() const { return arenaMatchData_; }
  void takeArena(const XSONObject& arena);

  // Units of one type in an opponent's army, as many as can fight now.
  struct Defenders {
    UnitType type;
    int64_t phase, count, health, atk, stars;
    bool isBroArmy;  // borrowed from the opponent's brotherhood
  };
  static std::vector<Defenders> getBattleUnitsInfo(const XSONObject& opponent);

  // A server may also offer generated opponents, of which it has no data besides the offer. The computer
  // players of this project's server are not among them, as it keeps their data.
  static bool isGenerated(std::string_view id) { return id.find("bazinga") != id.npos; }

  // The opponent's nation is at war with the player's, so there is more to loot.
  bool isNationWarTarget(const XSONObject& opponent) const;

 private:
  struct Offer {
    XSONObject players = XSONObject::obj();
    int64_t validUntil = 0;
    void take(const XSONObject& received);
  };

  void randomMatch(bool wait);
  void randomMatchCallback(BSONObject answer);
  void searched();
  bool showMatch();
  void unlockLater(std::string_view id);
  void unlockUnusedPlayers();
  void getTargetMatchCallback(BSONObject answer);
  void getArenaMatchCallback(BSONObject answer);
  void enemiesCallback(BSONObject answer);
  void moreEnemiesCallback(BSONObject answer);
  void takeEnemies(const BSONObject& answer);
  void showEnemy();

  std::map<std::string, Offer, std::less<>> offers_;
  XSONObject playerUnlockList_ = XSONObject::arr();  // skipped; the server may offer them to others
  XSONObject arenaMatchData_;
  std::string mode_ = "normal", oppID_;
  bool searching_ = false;  // the player waits for the server to find somebody
};

}  // namespace game
