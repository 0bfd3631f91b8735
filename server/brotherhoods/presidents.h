#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class World;

// What the presidents of the brotherhoods do. Those who are computer players do it by themselves, once an
// hour and only for people.
class Presidents {
 public:
  explicit Presidents(World& world);

  // Paid by the brotherhood; refused when its level or its stores do not suffice.
  void enlargeBarrack(const XSONObject& brotherhood) const;
  void train(const XSONObject& brotherhood, const XSONObject& amounts) const;  // {type: so many}
  void bless(const XSONObject& brotherhood, const std::string& blessing) const;

  // Where a computer player may answer them, applicants do not wait long.
  void expectAnswer(const std::string& ubid);

 private:
  void hour();
  void collect(const XSONObject& brotherhood) const;
  void spend(const XSONObject& brotherhood) const;
  void answer(const XSONObject& brotherhood) const;

  World& world_;
};

}  // namespace game::server
