#pragma once

#include <deque>
#include <optional>
#include <string>

#include "data/xson_object.h"
#include "engine/routine.h"
#include "game/hubs.h"
#include "worldmap/map_sync.h"

namespace game {

// Keeps the battlefield on show in step: the server says that something has changed, the client asks what,
// and books it. News run across the screen and stay in the battlefield's history.
class MapLink : public GameModule {
 public:
  MapLink();

  void show();  // the map is there: from now on the server tells of what happens
  void hide();

  // A special weapon that has just struck a place; the map shows it once.
  struct Struck {
    std::string place, weaponID;
  };
  std::optional<Struck> nextStrike();

  // What is asked for while an answer is still to come goes with the next question.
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
  bool isAsked_ = false;
  MapSections wanted_;
  std::deque<Struck> strikes_;
  engine::Running pulling_;
};

}  // namespace game
