#pragma once

#include <string>

#include "data/xson_object.h"
#include "server/sample/names.h"

namespace game::server {

class World;

// The thrones of the world and of each nation. Whoever sits on one gives the other positions away.
class Thrones {
 public:
  explicit Thrones(World& world);

  // With those who may be chosen; refused when there is none.
  XSONObject throne(const std::string& key) const;
  void place(const std::string& key, const std::string& position, const std::string& uuid);
  void crownMostHonoured();  // where nobody has taken the throne yet

  // The fight for the throne that belongs to a battlefield: whoever holds its castle for a day has it. True
  // when something has changed, which the battlefield's own record names.
  bool contest(const XSONObject& battlefield);

 private:
  Names candidatesFor(const std::string& key) const;  // the most honoured first

  World& world_;
  XSONObject thrones_;  // {key: {position: uuid}}
};

}  // namespace game::server
