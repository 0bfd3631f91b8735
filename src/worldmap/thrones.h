#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The thrones of the world and of nations, as the server last reported them: who holds their positions, and
// who may be appointed. Each has a key, "World" or a nation's code.
class Thrones : public GameModule {
 public:
  Thrones();

  // The throne of the battlefield on show: whoever holds the crown there becomes its king. Empty if it has
  // none.
  std::string activeKey() const;
  // {throneKey, positions, candidates}; an empty handle before it has been loaded.
  XSONObject throne(std::string_view key) const { return thrones_[key]; }
  void askFor(const std::string& key);      // requests its positions; not for an empty key
  bool isKing(std::string_view key) const;  // whether the player is its king
  // Appoints a candidate to the chosen position at the chosen throne; shown once the server agrees.
  void appoint(const std::string& uuid);

  // What the player has chosen: one screen sets it, the next one reads it.
  struct {
    std::string throne = "World", position;
  } chosen;

 private:
  void rtsGetThroneDataCallback(BSONObject answer);
  void rtsSetThronePositionCallback();

  XSONObject thrones_ = XSONObject::obj();
  struct {
    std::string throne, position, uuid;
  } appointed_;  // the appointment that awaits its answer
};

}  // namespace game
