#pragma once

#include <string>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// What the server tells the player, and what it tells only the client: rewards, spending booked elsewhere,
// fixes. Each message comes with every heartbeat until it is confirmed. What changes the player's balances is
// done once: its key is remembered first in `Database::ramSynckeys`, then on the disk, and only then
// confirmed. So it is with letters that the player has claimed or deleted.
class Messages : public GameModule {
 public:
  void receive(const BSONObject& messages);
  void trimMessages();  // old ones, and those above the limit

  // The player's letters, the oldest first, each known by its "umid".
  XSONObject getAllMessages() const;
  XSONObject getMessageByUMID(std::string_view umid) const;  // no node when there is none
  bool hasRoomFor(std::string_view umid) const;              // for all that came with it
  int64_t timeLeft(const XSONObject& message) const;  // until it is thrown away; below 0 when it may be
  void claimRewards(std::string_view umid);           // the goods that came with it, once
  void deleteMessageByUMID(std::string_view umid);
  void write(const XSONObject& letter);  // one that the game itself has for the player

  void trimSyncKeys();
  // What comes with this key is new, and is dealt with now. It is known from here on, until a day after it
  // came for the last time.
  bool isFirst(const std::string& key);
  bool isKnown(const std::string& key);  // on whichever of his devices it was dealt with

 private:
  bool handleHidden(const BSONObject& message, const std::string& umid, BSONObject& confirmedKeys);
  void follow(const BSONObject& message);
  using Giving = void (Resources::*)(std::string_view, int64_t);
  void pay(const XSONObject& goods, Giving give);
};

}  // namespace game
