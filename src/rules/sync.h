#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

struct Told;

// Tells the server what the player has done. Rules change the tree at once and then say here which part
// changed: that part is saved at the end of the frame, and a heartbeat takes it to the server within half a
// minute, or at once when battles count it, as it stands at that moment. What a heartbeat carries is a table
// in `net/`.
class Sync : public GameModule {
 public:
  Sync();

  void setBuilding() { mark("buildings"); }
  void setDailyRewards() { mark("dailyRewards"); }
  void setPVPData() { mark("pvpData"); }
  void setExpedition() { mark("expedition"); }
  void setKingData();
  void setArenaData() { mark("arena"); }
  void setDailyTaskData() { mark("dailyTask"); }
  void setKingshipBuff();
  void setUnits();
  void setIntel() { mark("intel"); }
  void setStrategy() { mark("strategies"); }
  void setBuff() { mark("buff"); }
  void setPlayerItems() { mark("playerItems"); }
  void setMission() { mark("missions"); }
  void setBet() { mark("bet"); }
  void setCivilizations() { mark("civilizations"); }
  void setInteract();
  void setRTSItems() { mark("rtsItems"); }

  // Single entries of long lists, by their keys.
  void setScroll(std::string_view id) { markEntry("scrolls", id); }
  void setCompoundScroll(std::string_view id) { markEntry("compoundScrolls", id); }
  void setItem(std::string_view id) { markEntry("items", id); }
  void setTask(std::string_view id) { markEntry("tasks", id); }
  void setRTSItem(std::string_view id) { markEntry("rtsItem", id); }

  // Whatever a heartbeat tells of a place in the tree: "playerInfo.rts.items.bomb1.own".
  void setPath(std::string_view path);

  // What a president's heartbeat tells of the brotherhood: whole sections, or how much an entry has grown.
  void setBrotherhoodUnits();
  void setBrotherhoodStrategy();
  void setBrotherhoodBuff();
  void setBrotherhoodScroll(int id, int lv, int count);
  void setBrotherhoodCompoundScroll(int id, int lv, int count);
  void setBrotherhoodItem(int id, int count);

  // The whole state of the player; happens by itself once a day, and when something may not have arrived.
  void fullHeartbeat();

  // Notes this run of the game in `playerInfo.lastRuns`, which counts the heartbeats of each run. By it the
  // server knows whether this device lacks something: another one has played since, or the last save here is
  // older than the last heartbeat. It is noted before the first heartbeat leaves, as the answer may get lost;
  // each answer removes all runs but the present one.
  void noteRun();
  void begin();      // a player's tree is there: nothing is marked yet, and the first heartbeat leaves
  void heartbeat();  // now, or right after the one that is on its way
  // `send` queues a command that must find on the server what has just changed here.
  void sendAfterwards(std::function<void()> send);
  // Nothing that was bought, and nothing that battles count, waits for a heartbeat to leave: the server will
  // find it before the next command.
  bool hasToldAll() const { return afterwards_.empty() && !changedForFights_; }
  bool allowHeartbeat() const { return !underWay_; }

  // Brings the player's tree up to the answer of a heartbeat; true when the server agreed and all was
  // applied.
  std::function<bool(const BSONObject& answer)> take;

  // The first answer of this run has been applied: the player's data is what the server says.
  bool isAnswered() const { return answered_; }

  // The game goes by the server's clock, and counts on between its answers. Where the machine's own runs
  // fast, again and again, everything in the city would finish early: the game stops there. The setting
  // "checkTime" switches this off.
  void setClock(int64_t serverTime);
  void advanceClock();  // each frame
  void periodUpdate();  // each fixed step
  void endFrame();      // saves what was marked

 private:
  const Told& mark(std::string_view member);
  void markEntry(std::string_view member, std::string_view id);
  void copy(const Told& told);
  void setBrotherhood(std::string_view flag, std::string_view member, BSONObject value);
  void countBrotherhood(std::string_view flag, std::string_view member, std::string_view prefix, int id,
                        const std::string& number, int count);
  void beginChanges();
  void setPlayerInfo();
  BSONObject takeChanges();
  BSONObject brotherhoodSender() const;
  void ended();

  BSONObject playerData_, brotherhoodData_;  // what the next heartbeat carries
  std::set<std::string_view> marked_;        // members that are copied when it leaves
  bool changed_ = false;                     // since the last frame
  bool changedForFights_ = false;            // since the last heartbeat left
  std::vector<std::function<void()>> afterwards_;
  bool underWay_ = false, answered_ = false;
  int64_t lastFrame_ = 0;  // the clock then
  int64_t woke_ = 0;       // after a sleep, until a heartbeat leaves: the last one may tell an older time
  int errorTimes_ = 0;     // answers in a row before which the clock had run ahead
  bool again_ = false;     // something must not wait for the usual time
  bool changesShared_ = false;  // a command about the brotherhood or the council is awaited
  static constexpr double reportPeriod = 39;
  double waited_ = 0, reportAt_ = reportPeriod;  // seconds for the answer
  double sinceLast_ = 0;                         // seconds since the last heartbeat ended
  double rest_ = 0;                              // seconds before the next urgent one, behind a refused one
};

}  // namespace game
