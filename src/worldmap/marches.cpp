#include "worldmap/marches.h"

#include "data/database.h"
#include "data/debug_log.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "data/unit_types.h"
#include "net/remote_database_x.h"
#include "rules/attack.h"
#include "rules/ledger.h"
#include "rules/sync.h"
#include "rules/units.h"
#include "texts/unit_texts.h"
#include "ui/wait.h"
#include "worldmap/battlefields.h"
#include "worldmap/deployment.h"

namespace game {
namespace {

constexpr std::string_view camp = "camp";

// A server may write the camp with a capital letter, too.
bool isCamp(std::string_view source) { return source == camp || source == "Camp"; }

XSONObject listOf(const XSONObject& record, std::string_view name) {
  return record.exists() && record[name].exists() ? record[name] : XSONObject::obj();
}

}  // namespace

Marches::Marches() {
  auto& answers = i->r->answers;
  answers.onSuccess("rtsDeployCallback", this, &Marches::rtsDeployCallback);
  answers.onSuccess("rtsAccelerateCallback", this, &Marches::rtsAccelerateCallback);
  answers.onSuccess("rtsRecallCallback", this, &Marches::rtsRecallCallback);
}

std::map<std::string, Marches::March> Marches::underWay(int maxPerRoute) const {
  std::map<std::string, March> all;
  std::map<std::pair<std::string, std::string>, int> ways;
  const auto add = [&](const std::string& to, const XSONObject& place, std::string_view list, Whose whose) {
    if (!place.exists() || !place[list].exists()) return;
    for (const auto& [key, record] : place[list]) {
      const auto umid = record["umid"].str(key);  // the marches of others may come as a list, without keys
      const auto end = record["channelMarchEnd"].n();
      const auto from = record["sourceCity"].str();
      if (end > i->d->serverTime && !all.contains(umid) && ++ways[{from, to}] <= maxPerRoute)
        all[umid] = {umid, from, to, record["startTime"].n(), end, whose, record};
    }
  };
  for (const auto& [key, place] : i->battlefields->active()["cities"]) {
    add(key, i->battlefields->own(key), "marchData", Whose::player);
    add(key, i->battlefields->broSection(key), "marchData", Whose::fellow);
    add(key, place, "recentMarches", Whose::other);
  }
  return all;
}

std::optional<Marches::March> Marches::chosen() const {
  const auto marches = underWay();
  const auto found = marches.find(i->battlefields->chosen.march);
  return found == marches.end() ? std::nullopt : std::optional(found->second);
}

Marches::Leader Marches::leaderOf(const XSONObject& army) const {
  Leader leader;
  int64_t most = -1;
  for (const auto& [name, unit] : listOf(army, "units")) {
    const auto type = u->unitTexts->getUnitTypeByUnitName(name);
    const auto phase = unit["unitPhase"].n(0);
    if (type.empty()) continue;
    if (const auto room = i->units->getUnitPopulationByTypePhase(type, phase); room > most) {
      most = room;
      leader = {type, phase};
    }
  }
  return leader;
}

std::vector<std::string> Marches::sourcesFor(std::string_view place) const {
  if (Battlefields::isRally(place)) return {std::string(camp)};
  std::vector<std::string> sources;
  for (const auto& key : i->battlefields->active()["cities"].keys())
    if (key != place && troopsAt(key).Count() > 0) sources.push_back(key);
  std::ranges::stable_sort(sources, {}, [&](const auto& key) { return getRTSCityDistance(key, place); });
  return sources;
}

XSONObject Marches::troopsAt(std::string_view source) const {
  auto troops = XSONObject::obj();
  if (source != camp) {
    const auto army = listOf(i->battlefields->own(source), "deployData");
    for (const auto group : armyGroups)
      for (const auto& [name, unit] : listOf(army, group)) troops.SetField(name, unit.clone());
    return troops;
  }
  for (const auto type : unitTypeNames)
    if (const auto unit = i->d->db["units"][type]; unit["own"].n() > 0) troops.SetField(type, unit.clone());
  return troops;
}

int64_t Marches::getRTSCityDistance(std::string_view from, std::string_view to) const {
  if (isCamp(from) || isCamp(to)) return 0;
  const auto a = i->battlefields->land(from), b = i->battlefields->land(to);
  return rounded(std::hypot(double(a["x"].n() - b["x"].n()), double(a["y"].n() - b["y"].n())));
}

Marches::Duration Marches::marchTime(std::string_view from, std::string_view to, const Counts& counts) const {
  int64_t slowest = 0;
  for (const auto& [name, count] : counts) {
    const auto speed = i->units->getUnitSpeedByUnitKey(name);
    if (count > 0 && speed > 0 && (slowest == 0 || speed < slowest)) slowest = speed;
  }
  if (slowest == 0) return {};
  Duration time;
  time.plain = rounded(float(getRTSCityDistance(from, to) * 100) / float(slowest));
  time.faster = std::clamp<int64_t>(i->battlefields->active()["player"]["speedBuff"].n(0), 0, 99);
  time.seconds = time.plain - truncated(float(time.plain) * (float(time.faster) / 100));
  return time;
}

bool Marches::deploy(const std::string& from, const std::string& to, const Counts& counts) {
  const auto troops = troopsAt(from), there = listOf(i->battlefields->own(from), "deployData");
  auto march = BSONObject::obj({{"units", BSONObject::obj()}});
  Entries entries;
  for (const auto& [name, count] : counts) {
    if (count < 1) continue;
    if (!troops.HasField(name) || troops[name]["own"].n() < count) return false;
    const auto group = groupOf(there, name);
    march.AddField(group, BSONObject::obj());
    auto unit = troops[name].clone();
    unit.SetField("own", count);
    const auto type = unitTypeNamed(name);
    if (type) unit.SetField("unitType", name);
    march[group].SetField(type ? u->unitTexts->getUnitNameByTypePhase(*type, unit["unitPhase"].n()) : name,
                          unit);
    if (from == camp) entries.emplace_back("units." + name + ".own", -count);
  }
  if (std::ranges::none_of(counts, [](const auto& count) { return count.second > 0; })) return false;
  if (from == camp && !i->attack->checkCanBattle()) return false;
  const auto seconds = xDebug::allowDebug ? 10 : marchTime(from, to, counts).seconds;
  march.SetField("uaid", i->battlefields->activeUAID());
  march.SetField("sourceCity", from);
  march.SetField("targetCity", to);
  march.SetField("originalMarchEnd", from == camp ? 0 : i->d->serverTime + seconds * secondMs);
  march.SetField("ucid", i->battlefields->chosen.channel);
  if (!i->ledger->order(
          {.command = "rtsDeploy", .parameter = march, .entries = entries, .refusedText = "RTSDeployFailed"}))
    return false;
  noteVersion();
  u->wait->until("rtsDeploy");
  return true;
}

// The result of an order arrives twice, with its answer and as a change of the player's section, and must be
// applied once. If that section has a newer version than when the order was sent, it contains the result or
// soon will, so the answer is ignored.
void Marches::noteVersion() {
  const auto field = i->battlefields->active();
  versionAtOrder_ = {i->battlefields->activeUAID(), field["player"]["privateVersion"].n()};
}

bool Marches::isAlreadySynced() const {
  const auto field = i->battlefields->active();
  return !field.exists() ||
         versionAtOrder_ != std::pair(i->battlefields->activeUAID(), field["player"]["privateVersion"].n());
}

void Marches::rtsDeployCallback(BSONObject answer) {
  u->say("RTSDeploySuccess", Tone::good);
  if (isAlreadySynced()) return;
  const auto march = answer["callbackMarchData"];
  const auto from = march["sourceCity"].str();
  const auto to = march["targetCity"].str();
  auto places = i->battlefields->active()["player"]["cities"];
  places.AddField(to, XSONObject::obj());  // the player may never have had an army there
  auto target = places[to];
  for (const char* part : {"deployData", "marchData"}) target.AddField(part, XSONObject::obj());
  if (from == camp) return addDeployDataToCity(target["deployData"], march);
  subDeployDataFromCity(i->battlefields->own(from)["deployData"], march);
  target["marchData"].AddField(march["umid"].str(), march.clone());
}

int64_t Marches::secondsLeft(const March& march) const {
  return std::max<int64_t>(1, rounded(float(march.end - i->d->serverTime) / float(secondMs)));
}

int64_t Marches::getAccePrice(int64_t seconds) const {
  const auto each = float(i->d->db["gameSettings"]["rtsSecToGem"].n()) / 100;
  return std::max<int64_t>(1, rounded(float(seconds) * each));
}

std::string Marches::unionKey(const March& march) const {
  return i->battlefields->activeUAID() + ":" + march.to + ":" + i->d->uuid + ":" + march.umid;
}

bool Marches::speedUp(const March& march, int64_t seconds, const Entries& price) {
  const auto order = BSONObject::obj({{"unionKey", unionKey(march)}, {"deduction", seconds * secondMs}});
  if (seconds < 1 || !i->ledger->order({.command = "rtsAccelerate",
                                        .parameter = order,
                                        .entries = price,
                                        .refusedText = "AccelerateFailed"}))
    return false;
  noteVersion();
  u->wait->until("rtsAccelerate");
  return true;
}

void Marches::rtsAccelerateCallback(BSONObject answer) {
  u->say("AccelerateSuccess", Tone::good);
  if (isAlreadySynced()) return;
  const auto march = i->battlefields->own(answer["cityKey"].str())["marchData"][answer["umid"].str()];
  if (march.exists()) march["channelMarchEnd"].IncNumber(-answer["deduction"].n());
}

void Marches::recall(const March& march) {
  const auto refused = i->r->answers.tellWhy("RecallFailed");
  if (u->wait->send("rtsRecall", BSONObject::obj({{"unionKey", unionKey(march)}}), refused)) noteVersion();
}

// An army that came directly from the camp returns there, except for soldiers of a phase that the camp no
// longer has. On our own server these armies do not march, but arrive at once.
void Marches::rtsRecallCallback(BSONObject answer) {
  u->say("RecallSuccess", Tone::good);
  const auto march = answer["recalledMarch"];
  if (!march.exists()) return;
  if (!isAlreadySynced())
    i->battlefields->own(march["targetCity"].str())["marchData"].RemoveField(march["umid"].str());
  const auto from = march["sourceCity"].str("");
  if (!from.empty() && !isCamp(from)) return;
  for (const auto& [name, unit] : listOf(march, "units")) {
    const auto type = u->unitTexts->getUnitTypeByUnitName(name);
    const auto home = i->d->db["units"][type];
    if (home.exists() && home["unitPhase"].n() == unit["unitPhase"].n())
      home["own"].IncNumber(unit["own"].n());
  }
  i->units->updateCurrentPopulation();
  i->sync->setUnits();
}

}  // namespace game
