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

struct HeartbeatRow;

// Tells the server what the player has done. After changing the player's tree, a rule marks the changed part
// here: it is saved at the end of the frame, and sent with the next heartbeat. One leaves every half minute or
// so, and at once when the change counts in battles. The table in `net/heartbeat_table.cpp` lists what
// heartbeats carry.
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

  // Marks the part of the tree that contains this path, such as "playerInfo.rts.items.bomb1.own".
  void setPath(std::string_view path);

  // Parts of the brotherhood for the president's heartbeat: whole sections, or how much a count has changed.
  void setBrotherhoodUnits();
  void setBrotherhoodStrategy();
  void setBrotherhoodBuff();
  void setBrotherhoodScroll(int id, int lv, int count);
  void setBrotherhoodCompoundScroll(int id, int lv, int count);
  void setBrotherhoodItem(int id, int count);

  // Marks the whole state of the player. Also happens once a day, and after a heartbeat that may have failed.
  void fullHeartbeat();

  // Adds this run of the game to `playerInfo.lastRuns`, which counts the heartbeats of each run. From it the
  // server knows whether this device lacks something: another device has played since, or the last save here
  // is older than the last heartbeat. Call it before the first heartbeat is sent, as the answer may get lost;
  // each answer removes all runs but the current one.
  void noteRun();
  void begin();      // once the player's tree is loaded: sends the first heartbeat
  void heartbeat();  // sends one now, or right after the one in flight
  // Calls `send` when the next heartbeat leaves. `send` queues a command that needs the latest changes on the
  // server.
  void sendAfterHeartbeat(std::function<void()> send);
  // False while a command of `sendAfterHeartbeat`, or a change that counts in battles, waits for a heartbeat
  // to leave. When true, the server gets all of them before the next command.
  bool hasSentAll() const { return afterHeartbeat_.empty() && !changedForFights_; }
  bool allowHeartbeat() const { return !underWay_; }

  // Applies the answer to a heartbeat to the player's tree. True when the server accepted the heartbeat, and
  // all was applied.
  std::function<bool(const BSONObject& answer)> take;

  // The first answer of this run has been applied: the player's data is what the server says.
  bool isAnswered() const { return answered_; }

  void frame();
  void periodUpdate();  // each fixed step
  void endFrame();      // saves what was marked

 private:
  const HeartbeatRow& mark(std::string_view member);
  void markEntry(std::string_view member, std::string_view id);
  void copy(const HeartbeatRow& row);
  void setBrotherhood(std::string_view flag, std::string_view member, BSONObject value);
  void countBrotherhood(std::string_view flag, std::string_view member, std::string_view prefix, int id,
                        const std::string& number, int count);
  void beginChanges();
  void setPlayerInfo();
  BSONObject takeChanges();
  BSONObject brotherhoodSender() const;
  void ended();

  BSONObject playerData_, brotherhoodData_;  // what the next heartbeat carries
  std::set<std::string_view> marked_;        // members to copy when it leaves
  bool changed_ = false;                     // something was marked in this frame
  bool changedForFights_ = false;            // a change that counts in battles was marked
  std::vector<std::function<void()>> afterHeartbeat_;
  bool underWay_ = false, answered_ = false;
  bool isAnotherDue_ = false;   // another heartbeat is due after the one in flight
  bool changesShared_ = false;  // a command about the brotherhood or the council is awaited
  static constexpr double reportPeriod = 39;
  double waited_ = 0, reportAt_ = reportPeriod;  // seconds since the heartbeat was queued
  double sinceLast_ = 0;                         // seconds since the last heartbeat ended
  double retryDelay_ = 0;                        // seconds until an urgent heartbeat may follow a refused one
};

}  // namespace game
