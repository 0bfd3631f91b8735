#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class Account;
class World;

// Where a march is going, whose it is and which of his; it travels as "uaid:city:uuid:umid".
struct MarchKey {
  std::string uaid, city, uuid, umid;
};

// An army that somebody sends from one place to another.
struct MarchOrder {
  std::string uaid, uuid, from, to;
  XSONObject army;
  int64_t wanted = 0;  // when the client says that it arrives; 0 for no such wish
  std::string channel = "normal";
};

// The armies on their way between the places of the battlefields, and the battles at their ends.
class Marches {
 public:
  explicit Marches(World& world);

  XSONObject deploy(Account& account, const XSONObject& wish);  // gives the march
  MarchKey hurry(const std::string& key, int64_t milliseconds, const std::string& uuid);
  XSONObject recall(const std::string& key, const std::string& uuid);

  // Who has left a brotherhood helps nobody there any more, and nobody helps him: all go back.
  void part(const std::string& uuid, const std::string& ubid);

  // Places can speed up their owner, which his game knows; an army needs at least half of the plain time.
  XSONObject send(const MarchOrder& order);

 private:
  // A march as its owner's section has it; no node when it is over, or its owner has gone.
  XSONObject find(const MarchKey& march) const;
  XSONObject findOwn(const MarchKey& march) const;  // refused when it has arrived
  XSONObject recordOf(const MarchOrder& order, int64_t end) const;
  void expect(const MarchKey& march, int64_t time);
  void arrive(const MarchKey& march);
  void end(const MarchKey& march, std::initializer_list<XSONObject> news = {});
  void turnBack(const MarchKey& march);
  void withdraw(const std::string& uaid, const std::string& helper, const std::string& owner);
  void fight(const MarchKey& march, const std::string& owner);
  void settle(const MarchKey& march, const std::string& owner);

  World& world_;
};

}  // namespace game::server
