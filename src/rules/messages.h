#pragma once

#include <string>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Messages of the server: letters for the player, and hidden ones for the client, with rewards, payments made
// on another device, and fixes. Each comes with every heartbeat until it is confirmed. To apply a message
// only once, its key is stored in `Database::ramSynckeys`, then saved, and only then confirmed. Letters that
// the player has claimed or deleted are confirmed in the same way.
class Messages : public GameModule {
 public:
  void receive(const BSONObject& messages);
  void trimMessages();  // removes old ones, and those above the limit

  // The player's letters, the oldest first, each known by its "umid".
  XSONObject getAllMessages() const;
  XSONObject getMessageByUMID(std::string_view umid) const;  // no node when there is none
  bool hasRoomFor(std::string_view umid) const;              // in the stores, for all goods of a letter
  int64_t timeLeft(const XSONObject& message) const;  // milliseconds until it is removed; below 0 if overdue
  void claimRewards(std::string_view umid);           // gives the player the letter's goods, once
  void deleteMessageByUMID(std::string_view umid);
  void write(const XSONObject& letter);  // adds a letter that the client has made itself

  void trimSyncKeys();
  // True when this key is new: then the caller applies the message. The key is stored until a day after it
  // was received for the last time.
  bool addKey(const std::string& key);
  bool isKnown(const std::string& key);  // handled before, on any of the player's devices

 private:
  bool handleHidden(const BSONObject& message, const std::string& umid, BSONObject& confirmedKeys);
  void follow(const BSONObject& message);
  using Giving = void (Resources::*)(std::string_view, int64_t);
  void pay(const XSONObject& goods, Giving give);
};

}  // namespace game
