#include "rules/shields.h"

#include "data/analysis.h"
#include "data/constants.h"
#include "data/database.h"
#include "data/durations.h"
#include "net/remote_database_x.h"
#include "rules/tasks.h"

namespace game {

Shields::Shields() { i->r->answers.onSuccess("protectStartCallback", this, &Shields::protectStartCallback); }

void Shields::addShieldTime(int64_t hours) {
  auto timeSand = i->d->get("playerInfo.timeSand.curPoints");
  const auto price = hours * hourSeconds, before = i->d->db["battles"]["shieldNextAvaiable"].n();
  if (hours < 1 || timeSand.n() < price) return;
  const auto refused = [=, this](const BSONObject& answer) {
    i->d->get("playerInfo.timeSand.curPoints").IncNumber(price);
    i->d->db["battles"].SetField("shieldNextAvaiable", before);
    i->r->answers.refusal(answer);
  };
  // One that waits already takes no second: nothing is paid for it.
  if (!i->r->queue("protectStart", BSONObject::obj({{"addHours", hours}}), refused)) return;
  timeSand.IncNumber(-price);
  i->d->db["battles"].SetField("shieldNextAvaiable",
                               i->d->serverTime + getConstInt(i->d->db, "SHIELD_CD") * hourMs);
  i->tasks->setDailyTaskNumber("task15", 1);
  i->analysis->analysisEvent("Shield", "Activate", "Shield", hours);
}

void Shields::protectStartCallback(BSONObject answer) {
  const auto until = answer["protectUntil"].n(), next = answer["shieldNextAvaiable"].n();
  const bool isProtected = answer["protected"].b();
  auto battles = i->d->db["battles"];
  battles.SetField("protectUntil", until);
  battles.SetField("protected", isProtected);
  battles.SetField("shieldNextAvaiable", next);
}

int64_t Shields::leftOf(std::string_view time) const {
  return std::max<int64_t>(i->d->db["battles"][time].n() - i->d->serverTime, 0);
}

}  // namespace game
