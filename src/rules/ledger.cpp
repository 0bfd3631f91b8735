#include "rules/ledger.h"

#include <algorithm>
#include <map>

#include "data/database.h"
#include "data/member_at.h"
#include "data/numbers.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/sync.h"
#include "rules/units.h"

namespace game {
namespace {

// Numbers shared with other players. Open orders don't save them, as the server sends them anew at each
// start.
bool isShared(std::string_view path) {
  return path.starts_with("brotherhood.") || path.starts_with("councils.");
}

bool isOfUnits(const Entries::value_type& entry) { return entry.first.starts_with("units."); }

Entries entriesIn(const XSONObject& order) {
  Entries entries;
  for (const auto& [path, by] : order["entries"]) entries.emplace_back(path, by.n());
  return entries;
}

}  // namespace

Ledger::Ledger() {
  i->r->answers.opening = [this](std::string_view key, bool success) { close(key, success); };
  i->r->termsOf = [this](std::string_view key) {
    const auto order = openOrders().exists() ? openOrders()[key] : XSONObject();
    if (!order.exists()) return BSONObject::obj();
    return BSONObject::obj(
        {{"reduceData", reduceDataOf(entriesIn(order), i->d->db)}, {"openOrder", order.clone()}});
  };
}

XSONObject Ledger::openOrders() const { return i->d->db["playerInfo"]["openOrders"]; }

bool Ledger::covers(const Entries& entries) const {
  std::map<std::string_view, int64_t> sums;
  for (const auto& [path, by] : entries) sums[path] = added(sums[path], by);
  return std::ranges::all_of(sums, [this](const auto& sum) {
    return sum.second >= 0 || added(memberIfThere(i->d->db, sum.first).n(0), sum.second) >= 0;
  });
}

bool Ledger::spend(const Entries& entries) {
  if (!covers(entries)) return false;
  book(entries);
  const auto record = reduceDataOf(entries, i->d->db);
  if (record.Count() == 0) return true;
  const auto key = engine::guid();
  i->d->ramSynckeys.SetField(key, i->d->serverTime);
  // Sent after the heartbeat, which brings both the price and what was bought. If only the price arrived, the
  // player would have paid for nothing.
  i->sync->sendAfterHeartbeat([this, key, record] { i->r->uploadSyncData(key, record); });
  return true;
}

bool Ledger::order(const Order& order) {
  // When the parameter has a `syncKey`, the server tells other devices of the price under it. The order uses
  // the same key, so that they don't pay twice.
  const auto& parameter = order.parameter;
  const auto key = parameter.exists() ? parameter["syncKey"].str(engine::guid()) : engine::guid();
  const auto refused = [this, key, entries = order.entries, text = std::string(order.refusedText),
                        then = order.refused](const BSONObject& answer) {
    if (answeredKey_ != key) close(key, false);  // it was never sent
    if (!answered_.exists()) return;
    giveBack(entries, answer, text);
    if (then) then();
  };
  if (!covers(order.entries) || !i->r->queue(order.command, order.parameter, refused, key)) return false;
  open(key, order);
  book(order.entries);
  i->d->syncLocalDB();  // the command waits for this save
  // The heartbeat with the new balance follows the command, and must not precede it: its answer may bring
  // news that the player did not know when giving the order.
  i->sync->heartbeat();
  return true;
}

void Ledger::open(const std::string& key, const Order& order) {
  auto kept = XSONObject::obj();
  for (const auto& [path, by] : order.entries)
    if (!isShared(path)) kept.SetField(path, added(kept[path].n(0), by));
  i->d->db["playerInfo"].AddField("openOrders", XSONObject::obj());
  openOrders().SetField(
      key,
      XSONObject::obj({{"command", order.command},
                       {"parameter", order.parameter.exists() ? order.parameter.clone() : XSONObject::obj()},
                       {"entries", kept},
                       {"refusedText", order.refusedText}}));
  // A heartbeat may bring the new balance before the command arrives: by this key the server knows that the
  // price is included.
  i->d->ramSynckeys.SetField(key, i->d->serverTime);
}

// Called right before the answer's handler, which may save the tree: an order that was still open in that
// save would be sent again after a restart.
void Ledger::close(std::string_view key, bool success) {
  answeredKey_ = key;
  answered_ = key.empty() || !openOrders().exists() ? XSONObject() : openOrders()[key];
  if (!answered_.exists()) return;
  openOrders().RemoveField(key);
  i->sync->setPath("playerInfo.openOrders");
  if (!success) return;
  i->d->ramSynckeys.SetField(key, i->d->serverTime);  // kept for another day: the order may be old
  // For servers that don't book the price with the command: it must arrive before the next heartbeat, as
  // another device may take over until then.
  const auto price = reduceDataOf(entriesIn(answered_), i->d->db);
  if (price.Count() > 0) i->r->uploadSyncData(key, price);
}

void Ledger::giveBack(const Entries& entries, BSONObject answer, const std::string& text) {
  book(entries, -1);
  if (!text.empty()) answer.SetField("refusedText", text);
  i->r->answers.refusal(answer);
}

void Ledger::book(const Entries& entries, int64_t times) {
  for (const auto& [path, by] : entries) {
    // A refund skips balances that no longer exist, as those of a brotherhood that the player has left.
    if (times < 0 && !memberIfThere(i->d->db, path).exists()) continue;
    const auto dot = path.rfind('.');
    auto parent = memberAt(i->d->db, path.substr(0, dot));
    parent.AddField(path.substr(dot + 1), 0);
    parent[path.substr(dot + 1)].IncNumber(multiplied(by, times));
    i->sync->setPath(path);
  }
  if (std::ranges::any_of(entries, isOfUnits)) i->units->updateCurrentPopulation();
}

void Ledger::take(const BSONObject& reduceData) {
  const auto entries = entriesOf(reduceData, i->d->db);
  for (const auto& [path, by] : entries) {
    auto number = memberIfThere(i->d->db, path);
    if (!number.exists()) continue;
    number.SetNumber(added(number.n(), by));
    i->sync->setPath(path);  // the server's copy of the player lacks this change
  }
  if (std::ranges::any_of(entries, isOfUnits)) i->units->updateCurrentPopulation();
  i->d->syncLocalDB();
}

// Sends open orders of an earlier run again, one after the other, once the first heartbeat was answered. They
// may have been carried out already, so an order that can't be sent now stays open for the next run.
void Ledger::frame() {
  if (!i->sync->isAnswered() || !openOrders().exists()) return;
  for (const auto& [key, order] : openOrders()) {
    const auto& command = order["command"].str();
    if (i->r->isAwaited(command)) continue;
    const auto refused = [this, key = key](const BSONObject& answer) {
      if (answeredKey_ == key && answered_.exists())
        giveBack(entriesIn(answered_), answer, answered_["refusedText"].str(""));
    };
    i->r->queue(command, order["parameter"], refused, key);
  }
}

}  // namespace game
