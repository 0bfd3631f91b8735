#include "rules/reports.h"

#include "battle/army.h"
#include "battle/modes.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/elements.h"
#include "data/keep_last.h"
#include "engine/log.h"
#include "net/remote_database_x.h"
#include "rules/attack.h"
#include "rules/chests.h"
#include "rules/guide.h"
#include "rules/inventory.h"
#include "rules/ledger.h"
#include "rules/messages.h"
#include "rules/opponents.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "rules/units.h"
#include "rules/vip.h"
#include "ui/badges.h"

namespace game {
namespace {

struct Loot {
  std::string_view member, resource;
};
constexpr Loot loots[] = {
    {"oppLootMoney", "money"}, {"oppLootMaterial", "material"}, {"oppLootCivRes", "civilizationRes"}};

constexpr std::string_view deletedOnes = "deletedReports";  // ids

}  // namespace

Reports::Reports() { i->r->answers.onSuccess("normalBattleCallback", this, &Reports::normalBattleCallback); }

XSONObject Reports::all(std::string_view list) const { return i->d->db["battles"][list]; }

XSONObject Reports::byURID(std::string_view list, std::string_view urid) const {
  return elementWith(all(list), "urid", urid);
}

void Reports::remove(std::string_view list, std::string_view urid) {
  if (!removeElementWith(all(list), "urid", urid)) return;
  auto battles = i->d->db["battles"];
  battles.AddField(deletedOnes, XSONObject::arr());
  battles[deletedOnes].Add(std::string(urid));
  i->d->syncLocalDB();
}

// The heartbeat that is answered may have left before the player deleted a report. Then only the next one
// tells the server, so a deletion is kept for at least two answers.
void Reports::leaveOutDeleted() {
  auto deleted = i->d->db["battles"][deletedOnes];
  const auto told = std::exchange(told_, {});
  for (int k = deleted.exists() ? deleted.Count() - 1 : -1; k >= 0; --k) {
    const auto urid = deleted[k].str();
    const bool isStillSent = removeElementWith(all(onMap), "urid", urid);
    if (told.contains(urid) && !isStillSent)
      deleted.RemoveAt(k);
    else
      told_.insert(urid);
  }
}

bool Reports::isAttack(std::string_view list, const XSONObject& report) const {
  return list == onMap ? report["attackerPlayerInfo"]["uuid"].str("") == i->d->uuid : list == attacks;
}

void Reports::read(std::string_view list, std::string_view urid) {
  opened_ = {std::string(list), std::string(urid)};
  u->openOver("reportUI");
}

// Reports that are not booked yet are always kept; without a limit from the server all are.
void Reports::trim(std::string_view list) {
  auto reports = all(list);
  const auto limit = i->d->db["gameSettings"][list == attacks ? "maxAtkReports" : "maxDefenseReports"];
  const auto most = limit.n(reports.Count());
  keepLast(reports, most, [](const XSONObject& report) { return report["handled"].b(true); });
}

void Reports::addAttackReport(const XSONObject& report) {
  if (byURID(attacks, report["urid"].str()).exists()) return;
  all(attacks).Add(report);
  i->d->syncLocalDB();
}

void Reports::normalBattleCallback(BSONObject answer) {
  const auto report = answer["battleFinale"];
  addAttackReport(report);  // first, so that a fault below cannot lose it
  i->attack->markBattling(report);
  if (const auto order = i->ledger->answered(); order.exists()) i->attack->fought(order["parameter"]);
  if (const auto arena = answer["oppPlayers"]; arena.exists()) i->opponents->takeArena(arena);
}

void Reports::checkAttackReports() {
  trim(attacks);
  auto reports = all(attacks);
  for (int k = 0; k < reports.Count(); ++k) {
    auto report = reports[k];
    if (report["handled"].b(true) || i->d->timeLeft(report, "validTimestamp", minuteMs) > 0) continue;
    report["handled"].SetBool(true);  // first, so that a fault below cannot book it again
    book(report);
    i->d->syncLocalDB();
    i->sync->heartbeat();
    u->badges->newAttackReport = true;
    i->guide->did("fight");
    if (i->d->serverTime - report["validTimestamp"].n(0) < minuteMs) news_ = report["urid"].str("");
    return;  // the next one in the next frame
  }
}

XSONObject Reports::takeNews() {
  const auto urid = std::exchange(news_, {});
  return urid.empty() ? XSONObject() : byURID(attacks, urid);
}

void Reports::book(XSONObject report) {
  const auto step = [](auto&& part) { engine::guarded("attack report", part); };
  const auto number = [&](const char* member) { return report[member].n(0); };
  const auto mode = report["mode"].str("");
  const auto stars = number("stars");
  step([&] { loseUnits(report["unitsLost"], report["broUnitsLost"]); });
  step([&] {
    const auto money = number("oppLootMoneyWithReward"), material = number("oppLootMaterialWithReward");
    i->resources->award("money", money);
    i->resources->award("material", material);
    i->resources->award("civilizationRes", number("oppLootCivRes"));
    i->resources->award("timeSand", number("oppLootTimeSand"));
    i->resources->award("gem", number("oppLootGem"));
    i->attack->loot.addLootMoneyStat(money);
    i->attack->loot.addLootMaterialStat(material);
  });
  step([&] { i->resources->incExp(number("expGained")); });
  step([&] {
    if (const auto ids = report["lootScrolls"]; ids.exists()) i->inventory->addScroll(ids);
    if (const auto ids = report["lootItems"]; ids.exists()) i->inventory->addItem(ids);
  });
  if (mode == "normal") {
    step([&] { i->chests->addChest("matchChest"); });
    step([&] { i->opponents->addRateBattleResult(stars); });
    step([&] {
      auto streak = i->d->db["playerInfo"]["vip"]["matchWinStreak"];
      streak.SetNumber(stars < 1 ? 0 : streak.n() + 1);
      if (stars > 0) i->vip->getVIPSteakBonus();
    });
  }
  if (mode == "campaign") step([&] { i->chests->addChest("campaignChest"); });
}

void Reports::loseUnits(const XSONObject& lost, const XSONObject& lent) {
  subtractLosses(i->d->db["units"], lost, lent);
  i->units->updateCurrentPopulation();
  i->sync->setUnits();
}

void Reports::useRevenge(std::string_view urid) {
  auto report = byURID(defences, urid);
  if (!report.exists()) return;
  report.SetField("canRevenge", false);
  i->d->syncLocalDB();
}

void Reports::askBrotherhood(std::string_view urid) {
  auto report = byURID(defences, urid);
  if (report["broRevengeRequested"].b(true) || !i->r->queue("brotherhoodWantedRequest", report)) return;
  report.SetField("broRevengeRequested", true);
  i->d->syncLocalDB();
  u->say("BroWantedRequested", Tone::good);
}

void Reports::takeDefenseReports(const BSONObject& reports) {
  auto stored = all(defences);
  for (const auto& [unused, received] : reports) {
    auto report = received;
    engine::guarded("defence report", [&] {
      if (report["handled"].b()) return;
      // The report may have come before, and even been deleted by the player: the server did not know that
      // yet.
      const auto urid = report["urid"].str();
      if (!i->messages->addKey(urid) || byURID(defences, urid).exists()) return;
      u->badges->newDefenseReport = true;
      report.SetField("handled", true);
      stored.Add(report);  // first, so that a fault below cannot settle it again
      settle(report);
    });
  }
  trim(defences);
}

void Reports::settle(BSONObject& report) {
  const auto mode = report["mode"].str();
  const bool looted = isRaid(mode);
  if (!looted && mode != "broWar") return;

  const auto info = i->d->db["playerInfo"];
  for (const auto& [member, resource] : loots) {
    if (!looted) {
      report.SetField(member, 0);
      continue;
    }
    auto account = info[resource]["curPoints"];
    const auto taken = std::min(report[member].n(0), std::max<int64_t>(0, account.n()));
    account.IncNumber(-taken);
    report.SetField(member, taken);
  }

  if (const auto lost = report["defenderUnitsLost"]; lost.exists())
    loseUnits(lost, looted ? report["defenderBroUnitsLost"] : XSONObject());
}

}  // namespace game
