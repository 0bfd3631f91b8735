#pragma once

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Brings the player's tree up to what the server answers to a heartbeat: battles, friends, messages,
// settings, the brotherhood, the council. What the player alone decides stays as it is here.
class Updates : public GameModule {
 public:
  Updates();

  // The server has sent the player's whole tree: it takes over what only this machine keeps of him. The
  // server neither hears of that nor sends it.
  void keepOwn(const XSONObject& fresh) const;

 private:
  // True when the server agreed and all of it has been applied.
  bool apply(const BSONObject& answer);
  void updatePlayer(const BSONObject& update);
  void takeSettings(BSONObject settings);
  void takeBattles(BSONObject battles);
  void takeTexts(const BSONObject& update);
};

}  // namespace game
