#include "server/battles.h"

#include "data/elements.h"
#include "data/numbers.h"
#include "engine/log.h"
#include "server/brotherhoods/brotherhood_wars.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/commands.h"
#include "server/map/field_army.h"
#include "server/sample/tables.h"

namespace game::server {
namespace {

constexpr size_t matched = 5;
constexpr int arenaReach = 20;  // places above the player whose holders are offered in the arena

XSONObject randomMatch(Request& r) {
  auto& opponents = r.world.opponents;
  opponents.free(r.account(), r.body["playerUnlockList"]);
  auto offered = obj();
  for (const auto& id : opponents.reserve(r.account(), matched)) offered.SetField(id, opponents.record(id));
  offered.SetField("validUntil", r.world.now() + Opponents::reservedFor);
  return success({{"oppPlayers", offered}});
}

XSONObject unlockPlayers(Request& r) {
  r.world.opponents.free(r.account(), r.body["playerUnlockList"]);
  return success();
}

// Each attack can be avenged once; the client marks its own report in the same way.
void useRevenge(const Request& r, const std::string& urid) {
  if (auto report = r.account().defenseReport(urid); report.exists()) report.SetField("canRevenge", false);
}

// The attacker's entry in the brotherhood's wanted list. Refused when a member has avenged the attack
// already.
XSONObject wantedEntry(const Request& r, const std::string& urid, const std::string& attacker) {
  const auto brotherhood = r.world.brotherhoods->of(r.account().ubid());
  const auto wanted =
      brotherhood.exists() ? elementWith(brotherhood["wantedList"], "urid", urid) : XSONObject();
  if (!wanted.exists() || wanted["attackerPlayerInfo"]["uuid"].str() != attacker) throw Refused();
  if (wanted["broRevenged"].b()) throw Refused("avenged");
  return wanted;
}

XSONObject targetMatch(Request& r) {
  const auto id = r.text("targetUUID"), urid = r.text("urid");
  if (r.body["isBroRevenge"].b(false)) wantedEntry(r, urid, id);
  auto target = r.world.opponents.target(id);
  if (!target.exists() || id == r.account().uuid()) throw Refused();
  const bool isShielded = r.world.opponents.isShielded(id);
  if (!isShielded) r.world.opponents.found(r.account(), id);
  if (!isShielded && !r.body["isBroRevenge"].exists()) useRevenge(r, urid);
  add(target, {{"targetUUID", id},
               {"isPlayerAttackable", !isShielded},
               {"validUntil", r.world.now() + Opponents::reservedFor}});
  if (r.body["isBroRevenge"].exists())
    add(target, {{"isBroRevenge", r.body["isBroRevenge"].b()}, {"broURID", urid}});
  return success({{"urid", urid}, {"targetPlayer", target}});
}

// Some of the players ranked above this one, to choose an opponent from. The next one is always among them,
// so that the first place can be reached.
XSONObject arenaOffer(const Request& r) {
  auto& arena = r.world.arena;
  const int own = arena.placeOf(r.account().uuid());
  std::vector<int> places;
  for (int place = std::max(0, own - arenaReach); place < own - 1; ++place) places.push_back(place);
  auto chance = r.world.chance(r.account());
  while (places.size() >= matched) places.erase(places.begin() + chance.whole(0, int64_t(places.size())));
  if (own > 0) places.push_back(own - 1);
  auto above = obj();
  for (const int place : places) {
    const auto id = arena.at(place);
    auto record = r.world.opponents.record(id);
    if (!record.exists()) continue;
    record.SetField("arenaRank", place + 1);
    above.SetField(id, record);
  }
  r.account().record.SetField("arenaOffer", filled(above.keys(), 1));
  return obj({{"arenaRank", own + 1},
              {"arenaSize", arena.size()},
              {"validUntil", r.world.now() + Opponents::reservedFor},
              {"matchData", above}});
}

XSONObject arenaMatch(Request& r) { return success({{"oppPlayers", arenaOffer(r)}}); }

// Units as strong as the player's with all bonuses except magic, and as many as the player's full stores
// could pay for.
XSONObject affordableArmy(const Request& r) {
  const auto player = r.account().player(), info = player["playerInfo"], policies = info["policyBuff"];
  auto units = player["units"].clone();
  add(units, {{"broArmy", obj()}, {"undead", 0}});
  constexpr int64_t some = 100'000;
  fillCamp(units, some);
  const auto affordable = [&](const char* stock, const char* price, const char* policy) {
    double all = 1;
    for (const auto& type : unitTypes)
      all += double(multiplied(units[type]["own"].n(), units[type][price].n()));
    const auto less = policies.exists() ? std::clamp<int64_t>(policies[policy].n(0), 0, 99) : 0;
    return double(info[stock]["maxPoints"].n()) / (all * double(100 - less) / 100);
  };
  const double times = std::min(affordable("money", "price", "trainMoneyBuff"),
                                affordable("timeSand", "trainTime", "trainTSBuff"));
  fillCamp(units, truncated(some * times));

  const auto bonuses = bonusesOf(r.world, player);
  for (UnitType type : game::unitTypes) {
    const auto raise = [unit = units[nameOf(type)]](const char* attribute, float part, int percent) {
      unit[attribute].SetNumber(rounded(float(unit[attribute].n()) * (1 + part + float(percent) / 100)));
    };
    raise("atk", bonuses.worldWarMatch + bonuses.throneAtk,
          bonuses.cityAtk[type] + bonuses.equipmentAtk[type]);
    raise("health", bonuses.throneHealth, bonuses.cityHealth[type] + bonuses.equipmentHealth[type]);
  }
  return units;
}

// Any army beats the first opponents, but only a well trained one the third. A player who spends everything,
// and some magic, reaches the last chest in about one of five tries, as the opponents' strength varies.
XSONObject expeditionMatch(Request& r) {
  constexpr int strengths[] = {10, 40, 100, 100, 100, 105};  // percent of what the player can pay for
  const int palace = std::max(1, int(r.account().info()["palaceLv"].n()));
  auto chance = r.world.chance(r.account());
  const auto luck = chance.whole(75, 126);
  // Each opponent has the name of a computer player, the stronger ones that of a stronger player.
  const auto others = r.world.opponents.computers();
  const auto share = int64_t(others.size() / std::size(strengths));
  const auto units = affordableArmy(r);
  auto armies = obj();
  for (int strength : strengths) {
    const auto id = engine::guid();
    const auto first = armies.Count() * share;
    const auto like = r.world.opponents.info(others[size_t(chance.whole(first, first + share))]);
    auto guard = computerPlayer(id, like["username"].str(), like["nation"].str(), palace, 0, 0);
    add(guard, {{"units", units.clone()}, {"strategies", r.account().player()["strategies"].clone()}});
    for (const auto& type : unitTypes) {
      auto own = guard["units"][type]["own"];
      own.SetNumber(own.n() * strength * luck / 10'000);
    }
    armies.SetField(id, guard);
  }
  return success({{"oppPlayers", armies}});
}

// What the player's client says about the battle. The client also draws the scrolls and items that can be
// won; unknown ones are dropped.
BattleStakes stakesOf(const Request& r, const std::string& id) {
  const auto& body = r.body;
  const auto part = [&](const char* name) {
    return float(std::clamp<int64_t>(body[name].n(), 0, 100)) / 100;
  };
  const auto list = [&body](const char* name, const XSONObject& known) {
    return [&body, name, known](int stars) {
      constexpr int most = 10;
      auto things = arr();
      if (const auto estimate = body[name + std::to_string(stars)]; estimate.IsArray())
        for (const auto& [none, id] : estimate)
          if (things.Count() < most && known.HasField(id.str(""))) things.Add(id.clone());
      return things;
    };
  };
  return {.oppID = id,
          .barrackLv = r.account().player()["buildings"]["barrackLv"].n(),
          .loot = {.moneyReduce = part("moneyReduce"),
                   .materialReduce = part("materialReduce"),
                   .isNationWarTarget = body["isNationWarTarget"].b(false)},
          .scrolls = list("estimateScrolls", r.world.newcomer["scrolls"]),
          .items = list("estimateItems", r.world.newcomer["items"]),
          .ubid = r.account().ubid(),
          .oppUBID = r.body["mode"].str() == "broWar" ? r.world.brotherhoods->ubidOf(id) : std::string(),
          .broURID = body["isBroRevenge"].b(false) ? r.text("broURID") : std::string()};
}

void bookHonour(const Account& account, const XSONObject& report) {
  const auto battles = account.battles();
  battles["gloryMedals"].IncNumber(report["attackerHonorInc"].n(0));
  battles["lootMoney"].IncNumber(report["oppLootMoney"].n());
  battles["lootMaterial"].IncNumber(report["oppLootMaterial"].n());
  if (report["stars"].n() > 0) battles["wonCount"].IncNumber(1);
}

XSONObject fightAndBook(Request& r, const std::string& mode, const std::string& id,
                        const XSONObject& defender) {
  const auto attacker = Opponents::attacker(r.account());
  if (!hasSoldiers(attacker["units"])) throw Refused();  // a raid not reported yet has beaten them
  auto army = obj();
  for (const auto& type : unitTypes) army.SetField(type, attacker["units"][type]);
  checkArmySize(army, r.account().info()["maxPopulation"].n());
  auto chance = r.world.chance(r.account());
  const auto report = fight(
      r.world, {.mode = mode, .attacker = attacker, .defender = defender, .stakes = stakesOf(r, id)}, chance);
  bookHonour(r.account(), report);
  Opponents::append(r.account().battles()["attackReports"], report);
  return report;
}

XSONObject arenaBattle(Request& r, const std::string& id) {
  auto& arena = r.world.arena;
  const auto defender = r.world.opponents.record(id);
  if (!defender.exists()) throw Refused();
  const int above = arena.placeOf(r.account().uuid()) - arena.placeOf(id);
  // Since the offer, the player may have fallen or the opponent risen.
  const auto offer = r.account().record["arenaOffer"];
  const bool isOffered = offer.exists() && offer.HasField(id);
  if (above < 1 || (above > arenaReach && !isOffered)) throw Refused();
  const auto report = fightAndBook(r, "arena", id, defender);
  auto answer = success({{"battleFinale", report}});
  if (report["stars"].n() < 1) return answer;
  arena.swap(r.account().uuid(), id);
  answer.SetField("oppPlayers", arenaOffer(r));
  return answer;
}

XSONObject battle(Request& r) {
  const auto mode = r.text("mode"), id = r.text("defenderID");
  auto& opponents = r.world.opponents;
  if (mode == "arena") return arenaBattle(r, id);
  if (mode == "campaign") {  // against an army that only the client knows
    auto defender = r.body["defenderRaw"].clone();
    defender.SetField("aiArmyValue", calcArmyValue(defender));
    return success({{"battleFinale", fightAndBook(r, mode, id, defender)}});
  }
  if (mode != "normal" && mode != "target" && mode != "broWar") throw Refused();
  const auto defender = mode == "target" ? opponents.target(id) : opponents.record(id);
  const bool mayAttack = mode == "broWar" ? r.world.wars->mayAttack(r.account().uuid(), id)
                                          : opponents.mayAttack(r.account(), id);
  if (!defender.exists() || id == r.account().uuid() || !mayAttack) throw Refused();
  const bool isBroRevenge = r.body["isBroRevenge"].b(false);
  const auto wanted = isBroRevenge ? wantedEntry(r, r.text("broURID"), id) : XSONObject();
  const auto report = fightAndBook(r, mode, id, defender);
  opponents.settle(id, report);
  if (mode == "broWar") r.world.wars->fought(r.account(), report);
  if (isBroRevenge && report["stars"].n() > 0)
    add(wanted, {{"broRevenged", true}, {"revenger", r.account().username()}});
  return success({{"battleFinale", report}});
}

// The server fights the battles itself, so what a client tells about one changes nothing.
XSONObject uploadBattle(Request& r) {
  const auto report = r.body["battleFinale"];
  engine::log().info("server: " + r.account().username() + " tells of a battle with " +
                     std::to_string(report["stars"].n()) + " stars");
  return success();
}

XSONObject uploadArenaBattle(Request& r) { return arenaMatch(r); }

// Has nothing to do: every account is a possible opponent already.
XSONObject sample(Request&) { return success(); }

constexpr Command rows[] = {{"RandomMatch", "", randomMatch},
                            {"UnlockPlayers", "", unlockPlayers},
                            {"TargetMatch", "", targetMatch},
                            {"ArenaMatch", "", arenaMatch},
                            {"GetExpeditionMatch", "", expeditionMatch},
                            {"Battle", "", battle},
                            {"UploadMatchBattleFinale", "", uploadBattle},
                            {"UploadArenaBattleFinale", "", uploadArenaBattle},
                            {"UploadSingularSample", "", sample, Who::anyone}};

}  // namespace

std::span<const Command> battleCommands() { return rows; }

}  // namespace game::server
