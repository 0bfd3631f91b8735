#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/unit_types.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// A run of battles against one army after the other, with an army of its own, about once a day. The player's
// game fights them, one every ten seconds, whether he looks on or not; the run stands in his tree, so that it
// goes on wherever he plays next.
class Expedition : public GameModule {
 public:
  Expedition();

  // From the first battle on the next run has to wait. Gems end that, some times a day, each time for more.
  int64_t getExpeditionCountdown() const;  // milliseconds
  bool isExpeditionAvailable() const { return getExpeditionCountdown() <= 0; }
  int64_t getResetPrice() const;  // 0 when it can't be ended any more
  void gemRequestClearExpeditionCD();

  // Opens the run that is there, or one against new opponents.
  void getExpeditionMatch();
  bool isUnderWay() const { return run().exists(); }
  bool isOver() const;  // it makes room for the next one: that may begin, and no chest is closed any more

  enum class Status : uint8_t { preparing, fighting, finished };
  Status status() const;
  bool isFighting() const;  // also while the last battle is on show
  bool isReadyToStart() const;
  void startBattle();
  void confirmQuit();  // army and opponents are gone
  void frame();

  // The army that is left, as far as its battles have been shown.
  PerUnitType<int64_t> army() const;

  // An army on the way, in their order.
  struct Opponent {
    std::string id;
    XSONObject record;
    enum class State : uint8_t { ahead, fighting, lost, won } state = State::ahead;
    int64_t left = 0;  // milliseconds of a battle
    int64_t stars = 0;
    bool isChestClosed = false;
    bool isLast = false;
  };
  std::vector<Opponent> opponents() const;
  void claimRewards(std::string_view id);  // the chest of one that was beaten

  // After a defeat gems bring back the army with which the run began, against the same opponent.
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
