#pragma once

#include <string>

#include "data/xson_object.h"
#include "server/sample/names.h"

namespace game::server {

class World;

// The thrones of the world and of each nation. The king of a throne gives its other positions to players.
class Thrones {
 public:
  explicit Thrones(World& world);

  // A throne with its positions and candidates; refused when there are no candidates.
  XSONObject throne(const std::string& key) const;
  void place(const std::string& key, const std::string& position, const std::string& uuid);
  bool isFor(const std::string& key, const std::string& uuid) const;  // a nation's throne is for its players
  void crownMostHonoured();                                           // where nobody has taken the throne yet

  // Updates the fight for a battlefield's throne: whoever holds its castle for a day wins it. Returns true
  // when that has changed the battlefield's `ctl` record.
  bool updateThroneFight(const XSONObject& battlefield);

 private:
  Names candidatesFor(const std::string& key) const;  // the most honoured first

  World& world_;
  XSONObject thrones_;  // {key: {position: uuid}}
};

}  // namespace game::server
