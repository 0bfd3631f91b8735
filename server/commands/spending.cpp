#include "data/durations.h"
#include "data/entries.h"
#include "data/member_at.h"
#include "net/heartbeat_table.h"
#include "server/commands.h"
#include "server/ready/complete_player.h"
#include "server/sample/settings.h"

namespace game::server {
namespace {

// Subtracts what a client has spent from the server's copy of its tree, by the same rules as the client.
void subtractPrice(const XSONObject& player, const XSONObject& spent) {
  for (const auto& [path, by] : entriesOf(spent, player)) memberAt(player, path).IncNumber(by);
}

// Clients book a price at once and report it under a key. The player's other devices get it by a hidden
// message.
XSONObject spend(const Request& r, XSONObject spent) {
  auto& account = r.account();
  const auto key = r.text("syncKey", 64);
  if (account.knows(key)) return success();
  // A heartbeat may have reported this key already, with all balances except honour.
  if (account.info()["syncKeys"].HasField(key)) {
    if (!spent["honor"].exists()) return success();
    spent = obj({{"honor", spent["honor"].n()}});
  }
  const auto after = account.player().clone();
  subtractPrice(after, spent);  // on a copy first: throws before anything is booked
  subtractPrice(account.player(), spent);
  account.remember(key, r.world.now());
  account.info()["syncKeys"].SetField(key, r.world.now());
  r.world.mail(account, obj({{"hide", true}, {"syncKey", key}, {"reduceData", spent.clone()}}));
  return success();
}

XSONObject uploadSyncData(Request& r) {
  if (r.body.HasField("syncKey")) takePrice(r);
  return success();
}

XSONObject updateGem(Request& r) {
  if (r.body.HasField("syncKey")) return spend(r, obj({{"usedGem", r.body["usedGem"].n()}}));
  r.account().info().SetField("gem", std::max<int64_t>(0, r.body["gem"].n()));
  return success();
}

XSONObject updateTimesand(Request& r) {
  r.account().info()["timeSand"].SetField("curPoints", std::max<int64_t>(0, r.body["newTime"].n()));
  return success();
}

XSONObject updateVip(Request& r) {
  r.account().info()["vip"].SetField("currentPoints", std::max<int64_t>(0, r.body["currentPoints"].n()));
  return success();
}

XSONObject trainUnits(Request& r) {
  const auto units = r.body["units"].clone();
  if (!units.IsObject()) throw Refused("invalidData");
  fillMissing(units, r.world.newcomer["units"], r.account().player()["units"]);
  r.account().player().SetField("units", units);
  return success();
}

XSONObject raiseShield(Request& r) {
  const auto battles = r.account().battles();
  const auto now = r.world.now(), hours = r.body["addHours"].n();
  if (hours < 1 || hours > 24 * 30) throw Refused("invalidData");
  if (now < battles["shieldNextAvaiable"].n()) throw Refused("notAllowed");
  const auto until = std::max(now, battles["protectUntil"].n()) + hours * hourMs;
  const auto next = now + r.world.settings["constControl"]["SHIELD_CD"].n() * hourMs;
  const auto shield = obj({{"protectUntil", until}, {"protected", true}, {"shieldNextAvaiable", next}});
  add(battles, shield);
  auto answer = success();
  add(answer, shield);
  return answer;
}

XSONObject dropShield(Request& r) {
  add(r.account().battles(), {{"protectUntil", r.world.now()}, {"protected", false}});
  return success();
}

constexpr Command rows[] = {{"UploadSyncData", "", uploadSyncData}, {"UpdateGem", "", updateGem},
                            {"UpdateTimesand", "", updateTimesand}, {"UpdateVIPPoints", "", updateVip},
                            {"TrainUnits", "", trainUnits},         {"Protect", "start", raiseShield},
                            {"Protect", "over", dropShield}};

}  // namespace

void takePrice(const Request& r) { spend(r, r.body["reduceData"]); }

void bookCounters(const Request& r) {
  const auto player = r.account().player(), open = r.account().info()["openOrders"];
  if (open.exists() && open.HasField(r.text("syncKey"))) return;  // a heartbeat has reported the counts
  const auto price = entriesOf(r.body["reduceData"], player);
  for (const auto& [path, by] : r.body["openOrder"]["entries"]) {
    const bool isPaid = std::ranges::find(price, path, &Entries::value_type::first) != price.end();
    const auto* row = findHeartbeatRowAt(path);
    auto number = memberIfThere(player, path);
    const bool isCount = row && row->member != "units" && row->member != "buildings";
    if (!isPaid && isCount && number.IsNumber()) number.IncNumber(by.n());
  }
  completePlayer(player, r.world.tables["Buildings"]);  // recalculates what buildings give, as heartbeats do
}

std::span<const Command> spendingCommands() { return rows; }

}  // namespace game::server
