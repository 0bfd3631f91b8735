#pragma once

#include <deque>
#include <optional>
#include <string>

#include "data/xson_object.h"
#include "engine/routine.h"
#include "game/hubs.h"
#include "worldmap/map_sync.h"

namespace game {

// Keeps the battlefield on show in sync: the server pushes that something has changed, the client pulls the
// changes and applies them. News is shown as a banner and stays in the battlefield's history.
class MapLink : public GameModule {
 public:
  MapLink();

  void show();  // the map opens: from now on the server pushes what happens there
  void hide();

  // A strike by a special weapon that has just happened. `nextStrike` returns each one once.
  struct StrikeEvent {
    std::string place, weaponID;
  };
  std::optional<StrikeEvent> nextStrike();

  // Pulls these sections. While an answer is pending, further requests are collected for the next pull.
  void ask(const MapSections& sections);

 private:
  void initRTSSessionCallback(BSONObject answer);
  void rtsxPushCallback(BSONObject push);
  void rtsxPullCallback(BSONObject answer);

  void greet();
  engine::Routine pull();
  void send(const BSONObject& message) const;
  void tell(BSONObject notice);

  bool shown_ = false, answered_ = true;
  bool isPullDue_ = false;
  MapSections wanted_;
  std::deque<StrikeEvent> strikes_;
  engine::Running pulling_;
};

}  // namespace game
