#include "server/marches.h"

#include "data/durations.h"
#include "server/battlefields.h"
#include "server/battles.h"
#include "server/commands.h"
#include "server/field_army.h"

namespace game::server {
namespace {

constexpr int64_t fightFor = 20 * secondMs;

// Refused for somebody else's.
MarchKey parted(const std::string& key, const std::string& uuid) {
  MarchKey parts;
  std::string* const fields[] = {&parts.uaid, &parts.city, &parts.uuid, &parts.umid};
  size_t begin = 0;
  for (auto* field : fields) {
    const auto end = std::min(key.find(':', begin), key.size());
    *field = key.substr(std::min(begin, key.size()), end - std::min(begin, end));
    begin = end + 1;
  }
  if (parts.uuid != uuid) throw Refused("notAllowed");
  return parts;
}

}  // namespace

Marches::Marches(World& world) : world_(world) {
  for (const auto& [uaid, battlefield] : world.battlefields->all()) {
    for (auto [key, city] : battlefield["cities"]) city.SetField("battleKeys", obj());  // begun anew
    for (const auto& [uuid, section] : battlefield["players"])
      for (const auto& [city, record] : section["cities"])
        for (const auto& [umid, march] : record["marchData"])
          expect({uaid, city, uuid, umid}, march["channelMarchEnd"].n());
  }
}

void Marches::expect(const MarchKey& march, int64_t time) {
  world_.schedule.at(time, [this, march] { arrive(march); });
}

XSONObject Marches::deploy(Account& account, const XSONObject& order) {
  auto& battlefields = *world_.battlefields;
  const auto uaid = order["uaid"].str(), from = order["sourceCity"].str(), to = order["targetCity"].str(),
             uuid = account.uuid();
  const auto section = battlefields.member(uaid, uuid), army = order["units"],
             target = battlefields.room(uaid)["cities"][to];
  const bool fromCamp = from == "camp";
  if (!target.exists()) throw Refused("invalidData");
  int64_t slowest = std::numeric_limits<int64_t>::max();
  for (const auto& [name, unit] : army) {
    unitTypeOf(name);
    const auto own = unit["own"].n();
    if (own < 1 || (!fromCamp && section["cities"][from]["deployData"]["units"][name]["own"].n() < own))
      throw Refused("notEnough");
    slowest = std::min(slowest, world_.settings["marchSpeed"][name].n(30));
  }
  const auto now = world_.now();
  auto march = obj({{"umid", engine::guid()},
                    {"uaid", uaid},
                    {"ucid", order["ucid"].str("")},
                    {"username", account.username()},
                    {"nation", account.nation()},
                    {"vipPoints", account.info()["vip"]["currentPoints"].n()},
                    {"sourceCity", from},
                    {"targetCity", to},
                    {"startTime", now},
                    {"channelMarchEnd", now},
                    {"units", army.clone()}});
  if (fromCamp) {
    checkFromCamp(army, account.info()["rts"]["maxPopulation"].n());
    if (const auto owner = target["ownerID"].str(); !owner.empty() && owner != uuid)
      throw Refused("notAllowed");
    battlefields.enter(uaid, uuid, to, army);
    return march;
  }
  const auto places = world_.settings["RTSLocations"];
  const auto distance =
      std::hypot(places[from]["x"].n() - places[to]["x"].n(), places[from]["y"].n() - places[to]["y"].n());
  // The client knows the player's own march speed; half the plain time is the best that it can be.
  const auto plain =
      int64_t(distance * 100 / double(slowest) * secondMs) / std::max(1, world_.options.shortTimes);
  march.SetField("channelMarchEnd",
                 std::clamp(order["originalMarchEnd"].n(now + plain), now + plain / 2, now + plain));
  mergeArmy(section["cities"][from]["deployData"], army, -1);
  section["cities"][to]["marchData"].SetField(march["umid"].str(), march.clone());
  target["recentMarches"].SetField(march["umid"].str(), march.clone());
  battlefields.playerChanged(uaid, uuid);
  battlefields.cityChanged(uaid, to);
  expect({uaid, to, uuid, march["umid"].str()}, march["channelMarchEnd"].n());
  return march;
}

void Marches::arrive(const MarchKey& march) {
  auto& battlefields = *world_.battlefields;
  const auto battlefield = battlefields.room(march.uaid), place = battlefield["cities"][march.city];
  const auto data = battlefield["players"][march.uuid]["cities"][march.city]["marchData"][march.umid];
  // Gone for a recalled one, and for one that was hurried and is here already.
  if (!data.exists() || data["channelMarchEnd"].n() > world_.now()) return;
  const auto owner = place["ownerID"].str();
  if (owner.empty() || owner == march.uuid) {
    const auto army = data["units"].clone();
    end(march);
    battlefields.enter(march.uaid, march.uuid, march.city, army);
  } else if (place["battleKeys"].Count() > 0) {
    expect(march, world_.now() + fightFor);  // one battle at a time
  } else {
    fight(march);
  }
}

void Marches::end(const MarchKey& march) {
  const auto battlefield = world_.battlefields->room(march.uaid);
  battlefield["players"][march.uuid]["cities"][march.city]["marchData"].RemoveField(march.umid);
  battlefield["cities"][march.city]["recentMarches"].RemoveField(march.umid);
  world_.battlefields->playerChanged(march.uaid, march.uuid,
                                     {notice("marchEnd", march.uaid, obj({{"targetCity", march.city}}))});
}

void Marches::fight(const MarchKey& march) {
  const auto place = world_.battlefields->room(march.uaid)["cities"][march.city];
  const auto owner = place["ownerID"].str(), key = march.uuid + ":" + owner;
  const auto players = world_.battlefields->room(march.uaid)["players"];
  const auto garrison = players[owner]["cities"][march.city]["deployData"]["units"];
  const auto armies =
      obj({{"attackerUUID", march.uuid},
           {"defenderUUID", owner},
           {"attackerUnitsSnapshot",
            players[march.uuid]["cities"][march.city]["marchData"][march.umid]["units"].clone()},
           {"defenderUnitsSnapshot", garrison.exists() ? garrison.clone() : obj()}});
  const auto battle = obj({{"p1", world_.opponents.profile(march.uuid)},
                           {"p2", world_.opponents.profile(owner)},
                           {"battlingData", armies}});
  place["battleKeys"].SetField(key, battle);
  world_.battlefields->cityChanged(
      march.uaid, march.city,
      {notice("newBattleStarted", march.uaid,
              obj({{"cityKey", march.city}, {"unionKey", key}, {"info", battle.clone()}}))});
  world_.schedule.in(fightFor, [=, this] { settle(march, owner); });
}

void Marches::settle(const MarchKey& march, const std::string& owner) {
  auto& battlefields = *world_.battlefields;
  const auto& [uaid, city, uuid, umid] = march;
  const auto battlefield = battlefields.room(uaid), place = battlefield["cities"][city];
  const auto key = uuid + ":" + owner;
  place["battleKeys"].RemoveField(key);
  if (!battlefield["players"].HasField(uuid)) return battlefields.cityChanged(uaid, city);  // he has left
  const auto army = battlefield["players"][uuid]["cities"][city]["marchData"][umid]["units"].clone();
  end(march);
  auto garrison = battlefield["players"][owner]["cities"][city]["deployData"];
  const auto defending = garrison["units"].exists() ? garrison["units"].clone() : obj();
  engine::Random chance(world_.options.seed ^ uint64_t(world_.now()));
  auto report = server::fight(world_,
                              {.mode = "arena",
                               .attacker = fighterWith(world_, uuid, army),
                               .defender = fighterWith(world_, owner, defending),
                               .stakes = {.oppID = owner}},
                              chance);
  const bool won = report["stars"].n() > 0 || defending.Count() == 0;

  auto attackersLost = obj(), defendersLost = obj();
  const auto attackers = survivors(army, report["unitsLost"], attackersLost),
             defenders = survivors(defending, report["defenderUnitsLost"], defendersLost);
  add(report, {{"attackerUnits", army.clone()},
               {"defenderUnits", defending.clone()},
               {"unitsLost", attackersLost},
               {"defenderUnitsLost", defendersLost},
               {"handled", true}});
  for (const auto& id : {uuid, owner})
    if (auto* account = world_.accounts.byId(id)) {
      Opponents::append(account->battles()["arenaReports"], report);
      world_.accounts.changed(*account);
    }
  auto scores = battlefield["scores"];
  scores.AddField(uuid, filled({"damageScore", "damageValue", "occupyScore"}, 0));
  scores[uuid]["damageValue"].IncNumber(report["defenderWarValue"].n());
  scores[uuid]["damageScore"].IncNumber(report["defenderWarValue"].n() / 100);
  if (won) scores[uuid]["occupyScore"].IncNumber(place["points"].n());

  const auto told = [&](const char* type, const XSONObject& members) {
    auto all = obj({{"cityKey", city}, {"unionKey", key}});
    add(all, members);
    return notice(type, uaid, all);
  };
  battlefields.cityChanged(uaid, city,
                           {told("battleUpdate", obj({{"attackerUUID", uuid},
                                                      {"defenderUUID", owner},
                                                      {"attackerUnitsSnapshot", attackers},
                                                      {"defenderUnitsSnapshot", defenders}})),
                            told("arenaBattleEnded", obj())});
  if (garrison.exists()) {
    garrison.RemoveField("units");
    if (!won && defenders.Count() > 0) garrison.SetField("units", defenders);
    battlefields.playerChanged(uaid, owner);
  }
  if (!won) return;
  battlefields.take(uaid, uuid, city);
  battlefields.enter(uaid, uuid, city, attackers);
}

MarchKey Marches::hurry(const std::string& key, int64_t milliseconds, const std::string& uuid) {
  const auto march = parted(key, uuid);
  auto end = world_.battlefields->member(
      march.uaid, uuid)["cities"][march.city]["marchData"][march.umid]["channelMarchEnd"];
  if (milliseconds < 0) throw Refused("invalidData");
  end.SetNumber(std::max(world_.now(), end.n() - milliseconds));
  world_.battlefields->playerChanged(march.uaid, uuid);
  expect(march, end.n());
  return march;
}

XSONObject Marches::recall(const std::string& key, const std::string& uuid) {
  const auto [uaid, city, owner, umid] = parted(key, uuid);
  const auto cities = world_.battlefields->member(uaid, uuid)["cities"];
  auto marches = cities[city]["marchData"];
  const auto march = marches[umid].clone();
  if (march["channelMarchEnd"].n() <= world_.now()) throw Refused("notAllowed");
  marches.RemoveField(umid);
  world_.battlefields->room(uaid)["cities"][city]["recentMarches"].RemoveField(umid);
  mergeArmy(cities[march["sourceCity"].str()]["deployData"], march["units"], +1);
  world_.battlefields->playerChanged(uaid, uuid);
  world_.battlefields->cityChanged(uaid, city);
  return march;
}

}  // namespace game::server
