#include "server/opponents.h"

#include "battle/army.h"
#include "battle/modes.h"
#include "data/durations.h"
#include "data/keep_last.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/ready/complete_player.h"
#include "server/sample/cities.h"
#include "server/sample/tables.h"
#include "server/world.h"

namespace game::server {
namespace {

constexpr const char* file = "opponents.json";
constexpr int regrownPercent = 10;  // per hour
constexpr const char* stocks[] = {"money", "material", "civilizationRes"};

constexpr std::string_view firstNames[] = {"Iron", "Red",   "Silent", "Golden", "Grey",  "Swift",
                                           "Wild", "Black", "Old",    "Brave",  "White", "Storm"};
constexpr std::string_view lastNames[] = {"Wolf",  "Hawk", "Bear",  "Lion",  "Fox",
                                          "Raven", "Boar", "Tiger", "Eagle", "Falcon"};
constexpr int count = int(std::size(firstNames) * std::size(lastNames));
constexpr int64_t mostHonour = 6000;

// A copy of `from` with only those members that `shape` has with the same type.
XSONObject picked(const XSONObject& from, const XSONObject& shape) {
  auto some = obj();
  if (from.IsObject())
    for (const auto& [name, member] : shape)
      if (const auto value = from[name]; value.type() == member.type())
        some.SetField(name, member.IsObject() ? picked(value, member) : value.clone());
  return some;
}

// The members of a player's tree that others may see. `army` holds the player's units.
XSONObject publicRecord(const XSONObject& player, const XSONObject& army, const XSONObject& newcomer) {
  return obj({{"playerInfo", shownInfo(player["playerInfo"])},
              {"units", shownUnits(army, newcomer["units"])},
              {"strategies", picked(player["strategies"], newcomer["strategies"])},
              {"buff", picked(player["buff"], newcomer["buff"])},
              {"battles", obj({{"gloryMedals", player["battles"]["gloryMedals"].n()}})}});
}

// How many units of a type, or goods of a stock, a player has.
XSONObject countOf(const XSONObject& player, const std::string& name) {
  const auto units = player["units"];
  return units.HasField(name) ? units[name]["own"] : player["playerInfo"][name]["curPoints"];
}

XSONObject restedCounts(const XSONObject& player) {
  auto counts = obj();
  if (player["units"]["broArmy"]["own"].exists()) counts.SetField("broArmy", countOf(player, "broArmy").n());
  for (const auto& type : unitTypes) counts.SetField(type, countOf(player, type).n());
  for (const char* stock : stocks) counts.SetField(stock, countOf(player, stock).n());
  return counts;
}

// The total of two successive reductions, in percent.
int64_t together(int64_t percent, int64_t more) {
  return 100 - (100 - percent) * (100 - std::clamp<int64_t>(more, 0, 100)) / 100;
}

// For each stock, the members of a battle report that say how much was looted, and which percentage that was.
struct Taken {
  const char *stock, *loot, *reduce;
};
constexpr Taken taken[] = {{"money", "oppLootMoney", "moneyLootReduce"},
                           {"material", "oppLootMaterial", "materialLootReduce"},
                           {"civilizationRes", "oppLootCivRes", "civResLootReduce"}};

// An army that a brotherhood has lent to a member: heavy infantry that fills a fifth of the member's camp.
XSONObject lentArmy(const XSONObject& units, int64_t palaceLevel) {
  auto army = units["heavyInfantry"].clone();
  add(army, {{"unitType", "heavyInfantry"}, {"own", campPopulation(int(palaceLevel)) / 5}, {"star", 2}});
  return army;
}

}  // namespace

int barrackOf(int64_t palaceLevel) { return std::min(2 * int(palaceLevel), barrackLevels); }

XSONObject shownInfo(const XSONObject& playerInfo) {
  auto shown = obj();
  for (const char* name : {"uuid", "username", "nation", "prestige", "palaceLv"})
    if (playerInfo[name].exists()) shown.SetField(name, playerInfo[name].clone());
  for (const char* stock : stocks)
    shown.SetField(stock, obj({{"curPoints", playerInfo[stock]["curPoints"].n()}}));
  return shown;
}

XSONObject shownUnits(const XSONObject& units, const XSONObject& plain) {
  auto shown = picked(units, plain);
  const auto lent = units["broArmy"];
  if (lent.exists() && lent["unitType"].exists() && unitTypeNamed(lent["unitType"].str())) {
    shown.SetField("broArmy", picked(lent, plain[unitTypes[0]]));
    fillMissing(shown["broArmy"], plain[unitTypes[0]]);  // else nobody could fight its leader
    shown["broArmy"].SetField("unitType", lent["unitType"].str());
  }
  return shown;
}

XSONObject computerPlayer(const std::string& id, const std::string& name, const std::string& nation,
                          int palaceLevel, int64_t honour, int64_t campPercent) {
  auto units = unitsOfBarrack(barrackOf(palaceLevel));
  fillCamp(units, campPopulation(palaceLevel) * campPercent / 100);
  auto info = obj({{"uuid", id},
                   {"username", name},
                   {"nation", nation},
                   {"prestige", 1000 * palaceLevel * palaceLevel},
                   {"palaceLv", palaceLevel}});
  // About as much as human players with this palace have.
  for (const char* stock : stocks) {
    const int first = std::string_view(stock) == "civilizationRes" ? 10'000 : 40'000;
    info.SetField(stock, obj({{"curPoints", grown(first, 1.6, palaceLevel)}}));
  }
  return obj({{"playerInfo", info},
              {"units", units},
              {"strategies", filled(strategyNames, obj({{"strength", 20 * palaceLevel}, {"valid", 1}}))},
              {"buff", filled(skillNames, obj({{"valid", 0}, {"until", 0}}))},
              {"battles", obj({{"gloryMedals", honour}})}});
}

Opponents::Opponents(World& world) : world_(world), tree_(world.store.read(file)) {
  if (!tree_.exists() || tree_["players"].Count() == 0) create();
  for (const auto& [id, kept] : tree_["players"]) {
    const auto now = kept["now"], info = now["playerInfo"];
    fillMissing(now, computerPlayer(id, info["username"].str(), info["nation"].str(),
                                    int(info["palaceLv"].n()), 0, 0));
    enforceStrategies(now);  // in older worlds, strategies are not in force
    updateOldUnits(now["units"]);
    fillMissing(kept, obj({{"rested", restedCounts(now)}, {"since", world.now()}}));
  }
  world_.store.put(file, tree_);
}

void Opponents::create() {
  auto players = obj();
  for (int k = 0; k < count; ++k) {
    const auto honour = mostHonour * k / (count - 1);
    const auto id = engine::guid();
    const auto name = std::string(firstNames[k % std::size(firstNames)]) +
                      std::string(lastNames[k / std::size(firstNames)]);
    const int palace = std::min(int(1 + honour / 600), palaceLevels);
    const auto player =
        computerPlayer(id, name, nations()[size_t(k) % nations().size()].code, palace, honour, 70);
    if (k % 4 == 0) player["units"].SetField("broArmy", lentArmy(player["units"], palace));
    players.SetField(id, obj({{"now", player}, {"rested", restedCounts(player)}, {"since", world_.now()}}));
  }
  tree_ = obj({{"players", players}});
}

XSONObject Opponents::computer(const std::string& id) {
  const auto kept = tree_["players"][id];
  if (!kept.exists()) return {};
  const auto now = kept["now"], rested = kept["rested"];
  const int64_t hours = (world_.now() - kept["since"].n()) / hourMs;
  if (hours < 1) return now;
  for (const auto& [name, full] : rested) {
    const auto most = full.n();
    const int64_t more = std::max<int64_t>(most * regrownPercent * std::min<int64_t>(hours, 10) / 100, 1);
    auto number = countOf(now, std::string(name));
    number.SetNumber(std::max(number.n(), std::min(most, number.n() + more)));
  }
  kept["since"].IncNumber(hours * hourMs);
  return now;
}

XSONObject Opponents::record(const std::string& id) {
  const auto* account = world_.accounts.byId(id);
  const auto player = account ? account->player() : computer(id);
  if (!player.exists()) return {};
  auto shown = publicRecord(player, account ? standing(*account) : player["units"], world_.newcomer);
  if (account && account->record["robbed"].exists()) add(shown["playerInfo"], account->record["robbed"]);
  if (const auto badge = world_.brotherhoods->badgeOf(id); badge.exists())
    shown.SetField("brotherhood", badge);
  return shown;
}

// A human player's client books losses itself: those of an attack when that is over, those of a raid when it
// hears of it. Until then they are subtracted here, so that no soldier falls twice.
XSONObject Opponents::standing(const Account& account) {
  auto units = account.player()["units"].clone();
  for (const auto& [none, attack] : account.battles()["attackReports"])
    if (!attack["handled"].b()) subtractLosses(units, attack["unitsLost"], attack["broUnitsLost"]);
  for (const auto& [none, raid] : account.record["newBattles"])
    subtractLosses(units, raid["defenderUnitsLost"],
                   isRaid(raid["mode"].str()) ? raid["defenderBroUnitsLost"] : XSONObject());
  return units;
}

XSONObject Opponents::attacker(const Account& account) {
  const auto player = account.player();
  auto fighter = obj({{"units", standing(account)}});
  for (const char* section : {"playerInfo", "strategies", "buff"})
    fighter.SetField(section, player[section].clone());
  fighter.SetField("battles", obj({{"gloryMedals", account.battles()["gloryMedals"].n()}}));
  return fighter;
}

XSONObject Opponents::info(const std::string& id) const {
  if (const auto* account = world_.accounts.byId(id)) return account->info();
  const auto kept = tree_["players"][id];
  return kept.exists() ? kept["now"]["playerInfo"] : XSONObject();
}

XSONObject Opponents::listed(const std::string& id) const {
  const auto who = info(id);
  auto row = obj({{"nation", ""}, {"username", ""}});  // for a player whose record is lost
  if (who.exists()) add(row, {{"nation", who["nation"].str()}, {"username", who["username"].str()}});
  if (const auto badge = world_.brotherhoods->badgeOf(id); badge.exists()) row.SetField("brotherhood", badge);
  return row;
}

XSONObject Opponents::profile(const std::string& id) const {
  const auto who = info(id);
  if (!who.exists()) return obj();
  auto shown = obj({{"uuid", id}, {"vipPoints", who["vip"].exists() ? who["vip"]["currentPoints"].n() : 0}});
  add(shown, listed(id));
  return shown;
}

int64_t Opponents::gloryMedals(const std::string& id) const {
  if (const auto* account = world_.accounts.byId(id)) return account->battles()["gloryMedals"].n();
  const auto kept = tree_["players"][id];
  return kept.exists() ? kept["now"]["battles"]["gloryMedals"].n() : 0;
}

Points Opponents::byHonour() const {
  Points all;
  for (const auto& id : computers()) all.emplace_back(id, gloryMedals(id));
  for (const auto& [id, account] : world_.accounts.all()) all.emplace_back(id, gloryMedals(id));
  return bestFirst(std::move(all));
}

XSONObject Opponents::news(Account& account, bool lastArrived) {
  auto record = account.record;
  auto waiting = record["newBattles"], kept = account.battles();
  // The client has confirmed the battles in the last answer, if that arrived, and those listed in `syncKeys`.
  auto sent = lastArrived ? account.battlesSent : 0;
  for (int k = 0; k < waiting.Count();) {
    if (sent-- <= 0 && !account.info()["syncKeys"].HasField(waiting[k]["urid"].str())) {
      ++k;
      continue;
    }
    auto confirmedReport = waiting[k].clone();
    confirmedReport.SetField("handled", true);
    append(kept["defenseReports"], confirmedReport);
    waiting.RemoveAt(k);
  }
  account.battlesSent = waiting.Count();
  if (waiting.Count() == 0) record.RemoveField("robbed");
  // Attacks that were over at the time of the client's report are booked in that report, and must not be
  // booked again on another device.
  for (const auto& [none, attack] : kept["attackReports"])
    if (attack["validTimestamp"].n() <= account.info()["lastServerTime"].n()) attack["handled"].SetBool(true);
  return waiting.clone();
}

void Opponents::append(XSONObject reports, const XSONObject& report) {
  constexpr int most = 50;
  reports.Add(report.clone());
  keepLast(reports, most);
}

XSONObject Opponents::target(const std::string& id) {
  auto shown = record(id);
  if (!shown.exists()) return shown;
  // The client expects the percentage already lost for a random opponent, but the one still left for a
  // target.
  auto info = shown["playerInfo"];
  for (const auto& part : taken)
    if (const auto reduce = info[part.reduce]; reduce.exists()) info.SetField(part.reduce, 100 - reduce.n());
  return shown;
}

bool Opponents::mayAttack(const Account& player, const std::string& id) const {
  const auto held = reserved_.find(id);
  const auto target = found_.find({player.uuid(), id});
  return !isShielded(id) || (target != found_.end() && target->second >= world_.now()) ||
         (held != reserved_.end() && held->second.by == player.uuid() && held->second.until >= world_.now());
}

void Opponents::found(const Account& player, const std::string& id) {
  std::erase_if(found_, [this](const auto& target) { return target.second < world_.now(); });
  found_[{player.uuid(), id}] = world_.now() + reservedFor;
}

bool Opponents::isShielded(const std::string& id) const {
  const auto* account = world_.accounts.byId(id);
  return account && account->battles()["protectUntil"].n() > world_.now();
}

std::vector<std::string> Opponents::reserve(const Account& player, size_t wanted) {
  constexpr size_t choice = 3;  // candidates for each opponent that is wanted
  const auto honour = player.battles()["gloryMedals"].n();
  std::vector<std::pair<int64_t, std::string>> near;
  const auto consider = [&](const std::string& id, int64_t theirs) {
    const auto held = reserved_.find(id);
    const bool isFree =
        held == reserved_.end() || held->second.by == player.uuid() || held->second.until < world_.now();
    if (id != player.uuid() && isFree && !isShielded(id)) near.emplace_back(std::abs(theirs - honour), id);
  };
  for (const auto& [id, kept] : tree_["players"]) consider(id, kept["now"]["battles"]["gloryMedals"].n());
  for (const auto& [id, account] : world_.accounts.all()) consider(id, account->battles()["gloryMedals"].n());
  std::sort(near.begin(), near.end());
  near.resize(std::min(near.size(), wanted * choice));

  auto chance = world_.chance(player);
  std::vector<std::string> chosen;
  for (; chosen.size() < wanted && !near.empty();) {
    const auto drawn = near.begin() + chance.whole(0, int64_t(near.size()));
    reserved_[drawn->second] = {player.uuid(), world_.now() + reservedFor};
    chosen.push_back(drawn->second);
    near.erase(drawn);
  }
  return chosen;
}

void Opponents::free(const Account& player, const XSONObject& ids) {
  if (!ids.IsArray()) return;
  for (const auto& [none, id] : ids)
    if (const auto held = reserved_.find(id.str(""));
        held != reserved_.end() && held->second.by == player.uuid())
      reserved_.erase(held);
}

void Opponents::settle(const std::string& defender, const XSONObject& report) {
  const auto lost = report["defenderUnitsLost"];
  const auto honour = report["defenderHonorInc"].n(0);
  if (const auto player = computer(defender); player.exists()) {
    for (const auto& [type, units] : lost) player["units"][type]["own"].IncNumber(-units.n());
    if (const auto lent = report["defenderBroUnitsLost"]; lent.exists())
      player["units"]["broArmy"]["own"].IncNumber(-lent[0].n());
    for (const auto& part : taken)
      player["playerInfo"][part.stock]["curPoints"].IncNumber(-report[part.loot].n());
    player["battles"]["gloryMedals"].IncNumber(honour);
    return;
  }
  auto* account = world_.accounts.byId(defender);
  if (!account) return;
  auto record = account->record;
  const auto newBattle = report.clone();
  record["newBattles"].Add(newBattle);
  account->battles()["gloryMedals"].IncNumber(honour);
  record.AddField("robbed", obj());
  for (const auto& part : taken)
    if (isRaid(report["mode"].str()))  // until the client books the raid, there is less to loot
      record["robbed"].SetField(part.reduce,
                                together(record["robbed"][part.reduce].n(0), report[part.reduce].n()));
    else  // wars take nothing from the defender
      newBattle[part.loot].SetNumber(0);
}

void Opponents::settleRaid(const std::string& raider, const XSONObject& report) {
  const auto player = computer(raider);
  for (const auto& [type, units] : report["unitsLost"]) player["units"][type]["own"].IncNumber(-units.n());
  player["battles"]["gloryMedals"].IncNumber(report["attackerHonorInc"].n());
}

void Opponents::swapHonour(const std::string& one, const std::string& other) {
  const auto before = gloryMedals(one);
  computer(one)["battles"]["gloryMedals"].SetNumber(gloryMedals(other));
  computer(other)["battles"]["gloryMedals"].SetNumber(before);
}

}  // namespace game::server
