#include "rules/shields.h"

#include "data/analysis.h"
#include "data/constants.h"
#include "data/database.h"
#include "data/durations.h"
#include "net/remote_database_x.h"
#include "rules/ledger.h"
#include "rules/tasks.h"

namespace game {

Shields::Shields() { i->r->answers.onSuccess("protectStartCallback", this, &Shields::protectStartCallback); }

int64_t Shields::getCooldownHours() const { return getConstInt(i->d->db, "SHIELD_CD"); }

void Shields::addShieldTime(int64_t hours) {
  const auto next = i->d->serverTime + getCooldownHours() * hourMs;
  if (hours < 1 || getShieldAvaiableCountdown() > 0 ||
      !i->ledger->order({.command = "protectStart",
                         .parameter = BSONObject::obj({{"addHours", hours}}),
                         .entries = {{"playerInfo.timeSand.curPoints", -hours * hourSeconds},
                                     {"battles.shieldNextAvaiable",
                                      next - i->d->db["battles"]["shieldNextAvaiable"].n()}}}))
    return;
  i->analysis->analysisEvent("Shield", "Activate", "Shield", hours);
}

void Shields::protectStartCallback(BSONObject answer) {
  const auto until = answer["protectUntil"].n(), next = answer["shieldNextAvaiable"].n();
  const bool isProtected = answer["protected"].b();
  auto battles = i->d->db["battles"];
  battles.SetField("protectUntil", until);
  battles.SetField("protected", isProtected);
  battles.SetField("shieldNextAvaiable", next);
  i->tasks->setDailyTaskNumber(daily::shield, 1);
}

int64_t Shields::leftOf(std::string_view time) const {
  return std::max<int64_t>(i->d->db["battles"][time].n() - i->d->serverTime, 0);
}

}  // namespace game
