#include "rules/vip.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "net/remote_database_x.h"
#include "rules/buildings.h"
#include "rules/chests.h"
#include "rules/king.h"
#include "rules/resources.h"
#include "rules/sync.h"

namespace game {

Vip::Vip() {
  i->r->provide("vipLevel", [this] { return BSONObject(getVIPLevel()); });
  i->r->provide("vipPoints", [this] { return BSONObject(sentPoints_); });
}

XSONObject Vip::record() const { return i->d->db["playerInfo"]["vip"]; }
XSONObject Vip::level(int lv) const { return i->d->db["gameSettings"]["vip"]["v" + std::to_string(lv)]; }

int Vip::getVIPLevelByPoints(int64_t points) const {
  int level = highest;
  while (level > 1 && points < pointsOf(level)) --level;
  return level;
}

int64_t Vip::getVIPPointsToLevel(int targetLv) const {
  return targetLv > highest ? 0 : std::max<int64_t>(0, pointsOf(targetLv) - getVIPPoints());
}

float Vip::getVIPProcess() const {
  const int level = getVIPLevel();
  if (level == highest) return 1;
  const auto from = pointsOf(level), to = pointsOf(level + 1);
  return to == from ? 0 : float(getVIPPoints() - from) / float(to - from);
}

void Vip::incVIPPoints(int64_t incPoints) {
  constexpr int64_t betRefillPoints = 4;
  const int before = getVIPLevel();
  record()["currentPoints"].IncNumber(incPoints);
  u->say("VIPPointsNotice", {getNumberText(incPoints)}, Tone::good);
  if (const int now = getVIPLevel(); now > before) {
    u->say("VIPLvUpNotice", {getNumberText(now)}, Tone::good, 0.5);
    i->king->checkKingSlotUnlock();
    i->chests->checkChestSlotUnlock();
  }
  if (incPoints >= betRefillPoints) record().SetField("vipNextRefresh", 0);
  i->d->syncLocalDB();
  // Sent after the heartbeat, which also tells what the points came with. If only the points arrived, another
  // device could claim that, and the points, again. More points may be added before the command leaves.
  i->sync->sendAfterHeartbeat([this] {
    sentPoints_ = getVIPPoints();
    i->r->queue("updateVIPPoints");
  });
  i->analysis->analysisEvent("VIPPointsInc", "Inc", "", incPoints);
}

void Vip::getVIPSteakBonus() {
  const auto streak = record()["matchWinStreak"].n();
  const auto counted = std::min(streak, getVIPStreakMax());
  const auto minutes = i->d->db["gameSettings"]["vip"]["streak" + std::to_string(counted)].n(0);
  const auto bonus = minutes * i->buildings->total("Bank", "auto");
  i->resources->award("money", bonus);
  u->say("WinStreakBonus", {std::to_string(streak), std::to_string(bonus)}, Tone::good);
  i->d->syncLocalDB();
}

void Vip::refreshVIPBet() {
  if (!i->d->isNewDay(record(), "vipNextRefresh")) return;
  record().SetField("vipBetLeft", getVIPBet());
  record().SetField("vipNextRefresh", i->d->serverTime + gameDayMs);
  i->d->syncLocalDB();
}

void Vip::useVIPBet() {
  if (getVIPBetLeft() <= 0) return;
  record()["vipBetLeft"].IncNumber(-1);
  i->analysis->analysisEvent("VIPBet", "Use", "", 1);
  i->d->syncLocalDB();
}

}  // namespace game
