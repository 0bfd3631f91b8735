#pragma once

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Applies the server's answer to a heartbeat to the player's tree: battles, friends, messages, settings, the
// brotherhood, the council. Values that the client decides are kept.
class Updates : public GameModule {
 public:
  Updates();

  // Call it with a whole tree from the server: copies into it what only this machine stores about the player,
  // such as saved cards.
  void keepLocalData(const XSONObject& fresh) const;

 private:
  // Returns true when the server accepted the heartbeat and its answer has been applied.
  bool apply(const BSONObject& answer);
  void updatePlayer(const BSONObject& update);
  void takeSettings(BSONObject settings);
  void takeBattles(BSONObject battles);
  void takeTexts(const BSONObject& update);
};

}  // namespace game
