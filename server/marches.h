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

// The armies on their way between the places of the battlefields, and the battles at their ends.
class Marches {
 public:
  explicit Marches(World& world);

  XSONObject deploy(Account& account, const XSONObject& order);  // gives the march
  MarchKey hurry(const std::string& key, int64_t milliseconds, const std::string& uuid);
  XSONObject recall(const std::string& key, const std::string& uuid);

 private:
  void expect(const MarchKey& march, int64_t time);
  void arrive(const MarchKey& march);
  void end(const MarchKey& march);
  void fight(const MarchKey& march);
  void settle(const MarchKey& march, const std::string& owner);

  World& world_;
};

}  // namespace game::server
