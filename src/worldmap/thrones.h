#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The thrones of the world and of nations, as the server last told them: who sits there, and whom the king
// may give a position. Each has a key, "World" or a nation's code.
class Thrones : public GameModule {
 public:
  Thrones();

  // Who holds the crown of the battlefield on show becomes king there; empty where it has no throne.
  std::string keyHere() const;
  // {throneKey, positions, candidates}; no node before it has been asked for.
  XSONObject throne(std::string_view key) const { return thrones_[key]; }
  void askFor(const std::string& key);      // who sits there now; not for an empty key
  bool isKing(std::string_view key) const;  // the player himself
  // To the chosen position at the chosen throne; it shows once the server agrees.
  void appoint(const std::string& uuid);

  // What the player has chosen; screens write it, and the next one shows it.
  struct {
    std::string throne = "World", position;
  } chosen;

 private:
  void rtsGetThroneDataCallback(BSONObject answer);
  void rtsSetThronePositionCallback();

  XSONObject thrones_ = XSONObject::obj();
  struct {
    std::string throne, position, uuid;
  } appointed_;  // the one that is asked for
};

}  // namespace game
