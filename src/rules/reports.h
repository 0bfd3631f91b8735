#pragma once

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Who attacked whom, and what it cost: each report is settled once and kept.
class Reports : public GameModule {
 public:
  // Attacks on the player that the server tells of.
  void takeDefenseReports(const BSONObject& reports);

 private:
  void settle(BSONObject& report);
};

}  // namespace game
