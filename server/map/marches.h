#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class Account;
class World;

// Identifies a march: battlefield, target, player and the march's own id. Sent as "uaid:city:uuid:umid".
struct MarchKey {
  std::string uaid, city, uuid, umid;
};

// An army that a player sends from one place to another.
struct MarchOrder {
  std::string uaid, uuid, from, to;
  XSONObject army;
  int64_t wanted = 0;  // arrival time that the client asks for; 0 for none
  std::string channel = "normal";
};

// The armies on their way between the places of the battlefields, and the battles at their ends.
class Marches {
 public:
  explicit Marches(World& world);

  XSONObject deploy(Account& account, const XSONObject& wish);  // returns the march
  MarchKey hurry(const std::string& key, int64_t milliseconds, const std::string& uuid);
  XSONObject recall(const std::string& key, const std::string& uuid);

  // Called when a player has left a brotherhood: the player's armies leave the places of its members, and
  // theirs leave the player's places.
  void part(const std::string& uuid, const std::string& ubid);

  // Starts a march. Clients know how much the player's places speed it up, so they may ask for an earlier
  // arrival, down to half of the normal time.
  XSONObject send(const MarchOrder& order);

 private:
  // A march as its owner's section has it; no node when it is over, or its owner has left the battlefield.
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
