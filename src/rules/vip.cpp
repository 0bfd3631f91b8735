#include "rules/vip.h"

#include "data/database.h"
#include "net/remote_database_x.h"

namespace game {

Vip::Vip() {
  i->r->provide("vipLevel", [this] { return BSONObject(getVIPLevel()); });
  i->r->provide("vipPoints", [this] { return BSONObject(getVIPPoints()); });
}

int64_t Vip::getVIPPoints() const { return i->d->db["playerInfo"]["vip"]["currentPoints"].n(); }

int64_t Vip::pointsOf(int level) const {
  return i->d->db["gameSettings"]["vip"]["v" + std::to_string(level)]["points"].n();
}

int Vip::getVIPLevelByPoints(int64_t points) const {
  int level = highest;
  while (level > 1 && points < pointsOf(level)) --level;
  return level;
}

float Vip::getVIPProcess() const {
  const int level = getVIPLevel();
  if (level == highest) return 1;
  const auto from = pointsOf(level), to = pointsOf(level + 1);
  return to == from ? 0 : float(getVIPPoints() - from) / float(to - from);
}

}  // namespace game
