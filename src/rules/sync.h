#pragma once

#include <bitset>
#include <cstdint>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Tells the server what the player has done. Rules change the tree at once and then say here which part
// changed; every half minute a heartbeat takes all of that along, as it stands at that moment.
class Sync : public GameModule {
 public:
  Sync();

  void setBuilding() { mark(Part::buildings); }
  void setDailyRewards() { mark(Part::dailyRewards); }
  void setPVPData() { mark(Part::pvpData); }
  void setExpedition() { mark(Part::expedition); }
  void setKingData() { mark(Part::king); }
  void setArenaData() { mark(Part::arena); }
  void setDailyTaskData() { mark(Part::dailyTask); }
  void setKingshipBuff() { mark(Part::kingshipBuff); }
  void setUnits();
  void setIntel() { mark(Part::intel); }
  void setStrategy() { mark(Part::strategy); }
  void setBuff() { mark(Part::buff); }
  void setPlayerItems() { mark(Part::playerItems); }
  void setMission() { mark(Part::mission); }
  void setBet() { mark(Part::bet); }
  void setCivilizations() { mark(Part::civilizations); }
  void setInteract();

  // Single entries of long lists, by their keys.
  void setScroll(std::string_view id) { markEntry("withScroll", "scrolls", "scrolls", id); }
  void setCompoundScroll(std::string_view id) {
    markEntry("withCompoundScroll", "compoundScrolls", "compoundScrolls", id);
  }
  void setItem(std::string_view id) { markEntry("withItem", "items", "items", id); }
  void setTask(std::string_view id) { markEntry("withTasks", "tasks", "tasks", id); }
  void setRTSItem(std::string_view id) { markEntry("withRTSItem", "rtsItem", "playerInfo.rts.items", id); }
  void setRTSItems();

  // The whole state of the player; happens by itself once a day, and when something may not have arrived.
  void fullHeartbeat();

  void begin();      // a player's tree is there: nothing is marked yet, and the first heartbeat leaves
  void heartbeat();  // now, unless one is on its way
  bool allowHeartbeat() const { return !underWay_; }

  // The first answer of this run has been applied: the player's data is what the server says.
  bool isAnswered() const { return answered_; }

  void advanceClock();  // each frame
  void periodUpdate();  // each fixed step

 private:
  enum class Part {
    buildings,
    dailyRewards,
    pvpData,
    expedition,
    king,
    arena,
    dailyTask,
    kingshipBuff,
    units,
    intel,
    strategy,
    buff,
    playerItems,
    mission,
    bet,
    civilizations,
    count
  };
  struct Source;
  static const Source sources[];

  void mark(Part part);
  void copy(std::string_view member, const XSONObject& part);
  void markEntry(std::string_view flag, std::string_view member, std::string_view section,
                 std::string_view id);
  void copyWhole(std::string_view flag, std::string_view member, std::string_view section);
  void beginChanges();
  void setPlayerInfo();
  BSONObject takeChanges();
  BSONObject brotherhoodData() const;
  void ended();

  BSONObject playerData_;                   // what the next heartbeat carries
  std::bitset<size_t(Part::count)> parts_;  // copied when it leaves
  bool underWay_ = false, answered_ = false;
  static constexpr double reportPeriod = 39;
  double waited_ = 0, reportAt_ = reportPeriod;  // seconds for the answer
};

}  // namespace game
