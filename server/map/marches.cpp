#include "server/map/marches.h"

#include "data/durations.h"
#include "server/base/refused.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/map/battlefields.h"
#include "server/map/computer_marches.h"
#include "server/map/field_army.h"
#include "server/map/map_battles.h"
#include "server/world.h"

namespace game::server {
namespace {

constexpr int64_t battleDuration = 20 * secondMs;

// Splits a march's key into its parts; refused for another player's march.
MarchKey parsedKey(const std::string& key, const std::string& uuid) {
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

// How long an army needs at the pace of its slowest units.
int64_t plainTime(const XSONObject& settings, const MarchOrder& order) {
  int64_t slowest = std::numeric_limits<int64_t>::max();
  for (const auto& unit : order.army.keys()) slowest = std::min(slowest, settings["marchSpeed"][unit].n(30));
  const auto begin = settings["RTSLocations"][order.from], end = settings["RTSLocations"][order.to];
  const auto distance = std::hypot(begin["x"].n() - end["x"].n(), begin["y"].n() - end["y"].n());
  return int64_t(distance * 100 / double(slowest) * secondMs);
}

}  // namespace

Marches::Marches(World& world) : world_(world) {
  for (const auto& [uaid, battlefield] : world.battlefields->all()) {
    for (auto [key, city] : battlefield["cities"]) city.SetField("battleKeys", obj());  // battles restart
    for (const auto& [uuid, section] : battlefield["players"])
      for (const auto& [city, record] : section["cities"])
        for (const auto& [umid, march] : record["marchData"])
          expect({uaid, city, uuid, umid}, march["channelMarchEnd"].n());
  }
  world.schedule.every("marches", minuteMs, [this] { marchComputers(world_); });
}

XSONObject Marches::find(const MarchKey& march) const {
  const auto all = world_.battlefields->all();
  if (!all.HasField(march.uaid) || !all[march.uaid]["players"].HasField(march.uuid)) return {};
  return all[march.uaid]["players"][march.uuid]["cities"][march.city]["marchData"][march.umid];
}

XSONObject Marches::findOwn(const MarchKey& march) const {
  const auto data = find(march);
  if (!data.exists() || data["channelMarchEnd"].n() <= world_.now()) throw Refused("notAllowed");
  return data;
}

void Marches::expect(const MarchKey& march, int64_t time) {
  world_.schedule.at(time, [this, march] { arrive(march); });
}

XSONObject Marches::deploy(Account& account, const XSONObject& wish) {
  auto& battlefields = *world_.battlefields;
  const MarchOrder order = {.uaid = wish["uaid"].str(),
                            .uuid = account.uuid(),
                            .from = wish["sourceCity"].str(),
                            .to = wish["targetCity"].str(),
                            .army = cleanedArmy(wish["units"], world_.newcomer["units"]),
                            .wanted = wish["originalMarchEnd"].n(0),
                            .channel = wish["ucid"].str("")};
  const auto& [uaid, uuid, from, to, army, wanted, channel] = order;
  const auto section = battlefields.member(uaid, uuid), target = battlefields.of(uaid)["cities"][to];
  const bool fromCamp = from == "camp";
  // Other players get the march as text within a text, which a quote in the channel's name would end.
  const bool isName = channel.size() <= 64 && channel.find_first_of("\"\\") == channel.npos;
  if (!target.exists() || from == to || !isName) throw Refused("invalidData");
  if (army.Count() < 1) throw Refused("notEnough");
  for (const auto& [name, unit] : army) {
    const auto own = unit["own"].n();
    if (own < 1 || (!fromCamp && section["cities"][from]["deployData"]["units"][name]["own"].n() < own))
      throw Refused("notEnough");
  }
  const auto owner = target["ownerID"].str();
  const bool isHeld = !owner.empty() && !battlefields.areAllies(owner, uuid);
  // The client may not know yet that the place's owner is no longer in the same brotherhood: the player means
  // to help there, not to attack.
  if (isHeld && !account.lastSentUBID.empty() && world_.brotherhoods->ubidOf(owner) == account.lastSentUBID)
    throw Refused("notAllowed");
  if (!fromCamp) return send(order);
  checkArmySize(army, account.info()["rts"]["maxPopulation"].n());
  if (isHeld) throw Refused("notAllowed");
  battlefields.enter(uaid, uuid, to, army);
  return recordOf(order, world_.now());
}

XSONObject Marches::recordOf(const MarchOrder& order, int64_t end) const {
  auto march = world_.battlefields->leaderOf(order.uuid);
  add(march, {{"umid", engine::guid()},
              {"uaid", order.uaid},
              {"ucid", order.channel},
              {"sourceCity", order.from},
              {"targetCity", order.to},
              {"startTime", world_.now()},
              {"channelMarchEnd", end},
              {"units", order.army.clone()}});
  return march;
}

XSONObject Marches::send(const MarchOrder& order) {
  auto& battlefields = *world_.battlefields;
  const auto& [uaid, uuid, from, to, army, wanted, channel] = order;
  const auto cities = battlefields.member(uaid, uuid)["cities"];
  const auto now = world_.now(), plain = plainTime(world_.settings, order);
  const auto end = wanted ? std::clamp(wanted, now + plain / 2, now + plain) : now + plain;
  const auto march = recordOf(order, end);
  const auto umid = march["umid"].str();
  mergeArmy(cities[from]["deployData"], army, -1);
  cities[to]["marchData"].SetField(umid, march.clone());
  battlefields.of(uaid)["cities"][to]["recentMarches"].SetField(umid, march.clone());
  battlefields.playerChanged(uaid, uuid);
  battlefields.cityChanged(uaid, from);
  battlefields.cityChanged(uaid, to);
  expect({uaid, to, uuid, umid}, end);
  return march;
}

void Marches::arrive(const MarchKey& march) {
  auto& battlefields = *world_.battlefields;
  const auto data = find(march);
  // The march is gone if it was recalled, or if it was accelerated and has arrived before.
  if (!data.exists() || data["channelMarchEnd"].n() > world_.now()) return;
  const auto place = battlefields.of(march.uaid)["cities"][march.city];
  auto owner = place["ownerID"].str();
  // A place whose owner has no army there goes to another player who has one.
  if (!owner.empty() && !battlefields.armyIn(march.uaid, owner, march.city).exists())
    if (const auto heir = battlefields.otherPlayerIn(march.uaid, owner, march.city); !heir.empty())
      battlefields.take(march.uaid, owner = heir, march.city);
  if (owner.empty() || battlefields.areAllies(owner, march.uuid)) {
    const auto army = data["units"].clone();
    end(march, {notice("marchEnd", march.uaid, obj({{"targetCity", march.city}}))});
    battlefields.enter(march.uaid, march.uuid, march.city, army);
  } else if (place["battleKeys"].Count() > 0) {
    expect(march, world_.now() + battleDuration);  // one battle at a time
  } else {
    fight(march, owner);
  }
}

void Marches::end(const MarchKey& march, std::initializer_list<XSONObject> news) {
  const auto battlefield = world_.battlefields->of(march.uaid);
  battlefield["players"][march.uuid]["cities"][march.city]["marchData"].RemoveField(march.umid);
  battlefield["cities"][march.city]["recentMarches"].RemoveField(march.umid);
  world_.battlefields->playerChanged(march.uaid, march.uuid, news);
}

void Marches::fight(const MarchKey& march, const std::string& owner) {
  auto& battlefields = *world_.battlefields;
  const auto& [uaid, city, uuid, umid] = march;
  const auto key = uuid + ":" + owner;
  const auto garrison = battlefields.armyIn(uaid, owner, city);
  const auto attacker = world_.opponents.profile(uuid);
  const auto armies = obj({{"attackerUUID", uuid},
                           {"defenderUUID", owner},
                           {"attackerUnitsSnapshot", find(march)["units"].clone()},
                           {"defenderUnitsSnapshot", garrison.exists() ? garrison.clone() : obj()}});
  const auto battle =
      obj({{"p1", attacker.clone()}, {"p2", world_.opponents.profile(owner)}, {"battlingData", armies}});
  battlefields.of(uaid)["cities"][city]["battleKeys"].SetField(key, battle);
  battlefields.cityChanged(
      uaid, city,
      {notice(
          "newBattleStarted", uaid,
          obj({{"cityKey", city}, {"unionKey", key}, {"playerData", attacker}, {"info", battle.clone()}}))});
  world_.schedule.in(battleDuration, [=, this] { settle(march, owner); });
}

void Marches::settle(const MarchKey& march, const std::string& owner) {
  auto& battlefields = *world_.battlefields;
  const auto& [uaid, city, uuid, umid] = march;
  if (!battlefields.all().HasField(uaid)) return;  // the battlefield has ended
  const auto battlefield = battlefields.of(uaid), place = battlefield["cities"][city];
  const auto key = uuid + ":" + owner;
  place["battleKeys"].RemoveField(key);
  auto attacking = find(march);
  if (!attacking.exists()) return battlefields.cityChanged(uaid, city);  // the attacker has left
  if (battlefields.areAllies(uuid, owner)) return arrive(march);         // both are in one brotherhood now
  const auto players = battlefield["players"];
  const auto standing = battlefields.armyIn(uaid, owner, city);
  engine::Random chance(world_.options.seed ^ uint64_t(world_.now()));
  const auto battle = fightOnMap(
      world_, {.leader = uuid, .units = attacking["units"].clone(), .section = players[uuid]},
      {.leader = owner, .units = standing.exists() ? standing.clone() : obj(), .section = players[owner]},
      chance);
  for (const auto& id : {uuid, owner}) keepMapReport(world_, id, battle.report);

  const auto score = battlefields.scoreOf(uaid, uuid);
  score["damageValue"].IncNumber(battle.report["defenderWarValue"].n());
  score["damageScore"].IncNumber(battle.report["defenderWarValue"].n() / 100);

  const auto battleNotice = [&](const char* type, const XSONObject& members) {
    auto all = obj({{"cityKey", city}, {"unionKey", key}, {"playerData", world_.opponents.profile(uuid)}});
    add(all, members);
    return notice(type, uaid, all);
  };
  battlefields.cityChanged(uaid, city,
                           {battleNotice("battleUpdate", obj({{"attackerUUID", uuid},
                                                              {"defenderUUID", owner},
                                                              {"attackerUnitsSnapshot", battle.attackers},
                                                              {"defenderUnitsSnapshot", battle.defenders}})),
                            battleNotice("arenaBattleEnded", obj())});
  if (standing.exists()) {
    auto garrison = players[owner]["cities"][city]["deployData"];
    garrison.RemoveField("units");
    if (!battle.won) mergeArmy(garrison, battle.defenders, +1);
    battlefields.playerChanged(uaid, owner);
  }
  if (!battle.won) {
    const auto source = attacking["sourceCity"].str();
    end(march);
    return battlefields.retreat(uaid, uuid, source, battle.attackers);
  }
  battlefields.retreat(uaid, owner, "", battle.defenders);
  attacking.SetField("units", battle.attackers);
  if (!battlefields.otherPlayerIn(uaid, owner, city).empty())
    return arrive(march);  // fights the next defender
  end(march);
  battlefields.scorePlace(uaid, uuid, city, true);
  battlefields.take(uaid, uuid, city);
  battlefields.enter(uaid, uuid, city, battle.attackers);
}

MarchKey Marches::hurry(const std::string& key, int64_t milliseconds, const std::string& uuid) {
  const auto march = parsedKey(key, uuid);
  if (milliseconds < 0) throw Refused("invalidData");
  const auto own = findOwn(march);
  const auto end = std::max(world_.now(), own["channelMarchEnd"].n() - milliseconds);
  own["channelMarchEnd"].SetNumber(end);
  if (const auto shown =
          world_.battlefields->of(march.uaid)["cities"][march.city]["recentMarches"][march.umid];
      shown.exists())
    shown["channelMarchEnd"].SetNumber(end);
  world_.battlefields->playerChanged(march.uaid, uuid);
  world_.battlefields->cityChanged(march.uaid, march.city);
  expect(march, end);
  return march;
}

XSONObject Marches::recall(const std::string& key, const std::string& uuid) {
  const auto march = parsedKey(key, uuid);
  const auto recalled = findOwn(march).clone();
  turnBack(march);
  return recalled;
}

void Marches::turnBack(const MarchKey& march) {
  const auto battlefield = world_.battlefields->of(march.uaid);
  const auto data = find(march);
  battlefield["players"][march.uuid]["cities"][march.city]["marchData"].RemoveField(march.umid);
  battlefield["cities"][march.city]["recentMarches"].RemoveField(march.umid);
  world_.battlefields->cityChanged(march.uaid, march.city);
  world_.battlefields->retreat(march.uaid, march.uuid, data["sourceCity"].str(), data["units"]);
}

void Marches::part(const std::string& uuid, const std::string& ubid) {
  const auto former = world_.brotherhoods->of(ubid);
  if (!former.exists()) return;
  for (const auto& [uaid, battlefield] : world_.battlefields->all()) {
    if (!battlefield["players"].HasField(uuid)) continue;
    for (const auto& fellow : former["members"].keys())
      if (battlefield["players"].HasField(fellow)) {
        withdraw(uaid, uuid, fellow);
        withdraw(uaid, fellow, uuid);
      }
  }
}

void Marches::withdraw(const std::string& uaid, const std::string& helper, const std::string& owner) {
  auto& battlefields = *world_.battlefields;
  const auto cities = battlefields.member(uaid, helper)["cities"];
  for (const auto& [city, place] : battlefields.of(uaid)["cities"]) {
    if (place["ownerID"].str() != owner) continue;
    for (const auto& umid : cities[city]["marchData"].keys()) turnBack({uaid, city, helper, umid});
    const auto army = battlefields.armyIn(uaid, helper, city);
    if (!army.exists()) continue;
    cities[city]["deployData"].RemoveField("units");
    battlefields.cityChanged(uaid, city);
    battlefields.retreat(uaid, helper, "", army);
  }
}

}  // namespace game::server
