#include "server/accounts.h"

#include <algorithm>

#include "data/durations.h"
#include "data/elements.h"
#include "data/member_at.h"

namespace game::server {
namespace {

constexpr int64_t kept = 2 * dayMs;  // the keys of commands are remembered this long

// Compares the readable part of a damaged file with its text. Older worlds stored answers as strings, whose
// quotes break the file.
bool isWholeButForAnswers(const XSONObject& record, std::string_view text) {
  const auto printed = record.ToString(), answers = record["answers"].ToString();
  const auto at = printed.find(answers);
  return text.starts_with(printed.substr(0, at)) && text.ends_with(printed.substr(at + answers.size()));
}

}  // namespace

bool Account::knows(const std::string& key) const {
  return record["knownKeys"].HasField(key) || record["answers"].HasField(key);
}

XSONObject Account::defenseReport(std::string_view urid) const {
  const auto unheard = elementWith(record["newBattles"], "urid", urid);
  return unheard.exists() ? unheard : elementWith(battles()["defenseReports"], "urid", urid);
}

int64_t Account::shownHonour() const {
  auto honour = battles()["gloryMedals"].n();
  for (const auto& [none, attack] : battles()["attackReports"])
    if (!attack["handled"].b(true)) honour -= attack["attackerHonorInc"].n(0);
  return std::max<int64_t>(0, honour);
}

void Account::remember(const std::string& key, int64_t now) {
  auto keys = record["knownKeys"];
  while (keys.Count() > 0 && keys[0].n() < now - kept) keys.RemoveAt(0);
  keys.SetField(key, now);
}

int64_t Account::numberBefore(const std::string& order, std::string_view path) const {
  const auto number = memberAt(player(), path).n();
  const auto orders = info()["openOrders"];
  return orders.exists() && orders.HasField(order) ? number - orders[order]["entries"][path].n(0) : number;
}

void Account::addOpenOrder(const std::string& order, const XSONObject& told) {
  info().AddField("openOrders", XSONObject::obj());
  info()["openOrders"].SetField(order, told.clone());
}

// Older worlds stored answers as strings, whose quotes cannot be restored: such an answer counts as dropped.
XSONObject Account::answerTo(const std::string& key) const {
  const auto answer = record["answers"][key];
  return answer.IsObject() ? answer : XSONObject();
}

bool Account::hasAnswered(const std::string& order) const {
  return std::ranges::any_of(record["answers"].keys(),
                             [&](const auto& key) { return key.ends_with(" " + order); });
}

// Passwords are not stored: the answer to a retry takes the password from the retry itself.
void Account::keepAnswer(const std::string& key, const XSONObject& answer, int64_t now) {
  remember(key, now);
  auto kept = answer.clone();
  if (kept.HasField("password")) kept.SetField("password", "");
  record["answers"].SetField(key, kept);
}

// An answer is stored under "<service> <key>". It is kept for at least a minute: a client may be killed
// before it has saved that it has processed the answer, and ask for it again.
void Account::forgetAnswers(int64_t now) {
  auto answers = record["answers"];
  const auto open = info()["openOrders"], keys = record["knownKeys"];
  for (const auto& key : answers.keys())
    if (keys[key].n(0) < now - minuteMs && (!open.exists() || !open.HasField(key.substr(key.find(' ') + 1))))
      answers.RemoveField(key);
}

Accounts::Accounts(Store& store, const std::function<void(const XSONObject&)>& mend) : store_(store) {
  for (const auto& name : store.files().list("accounts")) {
    const auto file = "accounts/" + name;
    if (!name.ends_with(".json")) continue;
    const auto text = store.files().read(file).value_or("");
    const auto record = store.read(file);
    if (!record.exists()) continue;
    try {
      // A half-read account would replace the whole one on the player's devices.
      const bool isDamaged = !store.files().exists(file);
      if (isDamaged && !isWholeButForAnswers(record, text)) throw std::runtime_error("a part of it is lost");
      // An account without a password hash would open with the password of the ready accounts.
      const auto info = record["player"]["playerInfo"];
      if (info["uuid"].str() + ".json" != name || info["username"].str().empty() ||
          !record["passwordHash"].IsString())
        throw std::runtime_error("it does not say whose it is");
      mend(record);
      add(record);
    } catch (const std::runtime_error& fault) {
      store.setAside(file, fault.what());
    }
  }
}

Account* Accounts::byId(std::string_view uuid) const {
  const auto found = byId_.find(uuid);
  return found == byId_.end() ? nullptr : found->second.get();
}

Account* Accounts::byName(std::string_view username) {
  const auto found = byName_.find(username);
  return found == byName_.end() ? nullptr : found->second;
}

Account& Accounts::add(const XSONObject& record) {
  auto account = std::make_unique<Account>(record);
  auto& added = *account;
  store_.put(fileOf(added.uuid()), record);
  byName_[added.username()] = &added;
  byId_[added.uuid()] = std::move(account);
  return added;
}

void Accounts::renamed(const std::string& before, Account& account) {
  byName_.erase(before);
  byName_[account.username()] = &account;
}

}  // namespace game::server
