#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/unit_types.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The expedition: a run of battles against one opponent after the other, with an army of its own, about once
// a day. The client resolves them, one every ten seconds, whether the screen is open or not. The run is saved
// in the player's tree, so it continues on any device.
class Expedition : public GameModule {
 public:
  Expedition();

  // A cooldown for the next run starts with the first battle. The player can end it with gems, some times a
  // day, at a rising price.
  int64_t getExpeditionCountdown() const;  // milliseconds
  bool isExpeditionAvailable() const { return getExpeditionCountdown() <= 0; }
  int64_t getResetPrice() const;  // 0 when the cooldown is over, or can't be ended any more
  void gemRequestClearExpeditionCD();

  // Opens the current run, or requests opponents for a new one.
  void getExpeditionMatch();
  bool isUnderWay() const { return run().exists(); }
  bool isOver() const;  // a new run may replace it: the cooldown is over, and all chests are opened

  enum class Status : uint8_t { preparing, fighting, finished };
  Status status() const;
  bool isFighting() const;  // also while the last battle is still shown
  bool isReadyToStart() const;
  void startBattle();
  void confirmQuit();  // gives up the run: its army and opponents are removed
  void frame();

  // The army that is left. Losses of a battle count only when it is no longer shown.
  PerUnitType<int64_t> army() const;

  // An opponent of the run; `opponents` lists them in battle order.
  struct Opponent {
    std::string id;
    XSONObject record;
    enum class State : uint8_t { ahead, fighting, lost, won } state = State::ahead;
    int64_t left = 0;  // milliseconds until the battle ends
    int64_t stars = 0;
    bool isChestClosed = false;
    bool isLast = false;
  };
  std::vector<Opponent> opponents() const;
  void claimRewards(std::string_view id);  // opens the chest of a defeated opponent

  // After a defeat the player can pay gems to get back the army with which the run began, and fight the same
  // opponent again.
  int64_t getResurrectPrice() const;
  bool canResurrect() const;
  void confirmResurrect();

 private:
  XSONObject record() const;
  XSONObject run() const { return record()["run"]; }
  Opponent opponent(const std::string& id, const XSONObject& record) const;
  void getExpeditionMatchCallback(BSONObject answer);
  void checkExpeditionReset();
  XSONObject attacker() const;
  void fight();
  void resetExpeditionUnits();
};

}  // namespace game
