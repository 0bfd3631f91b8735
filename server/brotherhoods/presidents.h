#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class World;

// What presidents buy for their brotherhoods. Presidents who are computer players do so by themselves once an
// hour, but only where human players are members.
class Presidents {
 public:
  explicit Presidents(World& world);

  // Paid by the brotherhood; refused when its level or its stores do not suffice.
  void enlargeBarrack(const XSONObject& brotherhood) const;
  void train(const XSONObject& brotherhood, const XSONObject& amounts) const;  // {unit type: amount}
  void bless(const XSONObject& brotherhood, const std::string& blessing) const;

  // Lets a computer player answer new applicants after a few seconds, if one may do so.
  void scheduleAnswer(const std::string& ubid);

 private:
  void hour();
  void collect(const XSONObject& brotherhood) const;
  void spend(const XSONObject& brotherhood) const;
  void answer(const XSONObject& brotherhood) const;

  World& world_;
};

}  // namespace game::server
