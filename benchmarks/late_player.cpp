#include "benchmarks/late_player.h"

#include <array>
#include <string>

#include "engine/random.h"

namespace bench {
namespace {

using game::XSONObject;
using Names = std::vector<std::string>;

const Names types = {"lightInfantry", "heavyInfantry", "cavalry", "longRange", "airForce", "navy"};
const Names attributes = {"health", "atk",   "atkSpeed", "atkAccuracy", "atkSplash", "atkCriticalOdd",
                          "miss",   "armor", "morale",   "rage",        "united",    "atkCriticalTimes"};
const Names unitMembers = {"unitPhase", "own",  "price",        "trainTime",       "def",
                           "power",     "star", "currentPower", "currentPowerMax", "currentPowerPercent"};
const Names kinds = {"Palace",  "EvolutionLab", "Bank",       "Treasury", "Factory",         "Warehouse",
                     "Barrack", "Camp",         "BlackSuite", "Cemetery", "ForeignMinistry", "Intelligence"};
const Names resources = {"money", "material", "timeSand", "civilizationRes"};

Names numbered(const std::string& name, int count) {
  Names names;
  for (int k = 1; k <= count; ++k) names.push_back(name + std::to_string(k));
  return names;
}

Names both(Names names, const Names& more) {
  names.insert(names.end(), more.begin(), more.end());
  return names;
}

class World {
 public:
  XSONObject player() {
    auto db = XSONObject::obj();
    db.SetField("playerInfo", playerInfo());
    db.SetField("interact", each(numbered("message", 1'200), [&] { return mail(); }));
    db.SetField("units", army());
    db.SetField("bet", numbers({"inputSum", "outputSum"}));
    db.SetField("scrolls", each(numbered("scroll", 61), [&] { return scroll(); }));
    db.SetField("brotherhood", brotherhood());
    db.SetField("campaigns", numbers(numbered("battle", 63), 3));
    db.SetField("tasks", each(numbered("task", 1300), [&] {
                  return numbers({"assigned", "done", "rewarded"}, 2);
                }));
    db.SetField("strategies", each(numbered("strategy", 10), [&] {
                  return numbers({"raw", "strength", "valid"});
                }));
    db.SetField("citiesCache", cities());
    db.SetField("intel", numbers(numbered("isStrategy", 30)));
    db.SetField("compoundScrolls", each(numbered("compoundScroll", 22), [&] { return scroll(); }));
    db.SetField("missions", each({"policy4", "policy8", "policy14"}, [&] {
                  return numbers({"funcNum", "curPoints"});
                }));
    db.SetField("gameSettings", settings());
    db.SetField("buildings", each(numbered("", 40), [&] { return building(); }));
    db.SetField("councils", council());
    db.SetField("battles", battles());
    db.SetField("items", each(numbered("item", 200), [&] { return item(); }));
    db.SetField("buff", numbers(numbered("lightInfantryAtk7Day", 28)));
    db.SetField("civilizations", each(numbered("civilization", 37), [&] {
                  return numbers({"unlocked", "curStat"});
                }));
    db.SetField("Strategies", each(numbered("strategy", 60), [&] {
                  return numbers({"upgradeMaterial", "upgradeTime"});
                }));
    db.SetField("CompoundScrolls", each(numbered("compoundScroll", 22), [&] { return scrollTable(); }));
    db.SetField("Civilizations", each(numbered("civilization", 37), [&] {
                  return numbers({"time", "expGained"});
                }));
    db.SetField("Tasks", each(numbered("task", 1300), [&] { return task(); }));
    db.SetField("Units", each(numbered("Unit", 22), [&] {
                  return numbers({"population", "atk", "health"});
                }));
    db.SetField("Campaigns",
                each(numbered("battle", 63), [&] { return each(types, [&] { return attributesOf(); }); }));
    db.SetField("Scrolls", each(numbered("scroll", 61), [&] { return scrollTable(); }));
    db.SetField("Buildings", each(kinds, [&] { return levels(); }));
    return db;
  }

 private:
  int64_t draw(int64_t below) { return chance_.whole(0, below); }
  int64_t time() { return 1'500'000'000'000 + draw(100'000'000'000); }

  std::string id() {
    std::string text = "00000000-0000-4000-8000-000000000000";
    for (char& digit : text)
      if (digit == '0') digit = "0123456789abcdef"[draw(16)];
    return text;
  }

  XSONObject each(const Names& names, const auto& make) {
    auto object = XSONObject::obj();
    for (const auto& name : names) object.SetField(name, make());
    return object;
  }
  XSONObject list(int count, const auto& make) {
    auto array = XSONObject::arr();
    for (int k = 0; k < count; ++k) array.Add(make());
    return array;
  }
  XSONObject numbers(const Names& names, int64_t below = 100'000) {
    return each(names, [&] { return XSONObject(draw(below)); });
  }

  XSONObject attributesOf() { return numbers(attributes, 500); }
  XSONObject army() {
    return each(types, [&] { return numbers(both(unitMembers, attributes)); });
  }
  XSONObject scroll() {
    return numbers(both({"scrollStatus", "power", "activatingUntil"},
                        both(numbered("lvCount", 5), numbered("lvUsed", 5))),
                   50);
  }
  XSONObject scrollTable() {
    auto row = attributesOf();
    row.SetField("scrollName", "ScrollOfTheUnit" + std::to_string(draw(99)));
    row.SetField("unlockUnit", "Longbowman");
    row.SetField("money", draw(9'999));
    return row;
  }
  XSONObject building() {
    auto record = numbers({"lv", "x", "y", "z", "rx", "ry", "rz", "sx", "sy", "sz", "upgradeUntil"});
    record.SetField("type", kinds[size_t(draw(12))]);
    record.SetField("upgrading", false);
    return record;
  }
  XSONObject levels() {
    return each(numbered("lv", 22), [&] {
      return numbers(both({"buildTime", "buildMaterial", "expGained"}, numbered("max", 8)));
    });
  }
  XSONObject task() {
    auto row = numbers({"unlockLv", "targetLv", "expGained", "gem", "timeSand"});
    row.SetField("category", "gloryMedals");
    row.SetField("unlockObj", "palaceLv");
    row.SetField("targetObj", "bankLv");
    return row;
  }
  XSONObject item() {
    auto record = numbers({"count", "getCount"}, 99);
    record.SetField("itemName", "PieceOfSomething" + std::to_string(draw(99)));
    return record;
  }
  XSONObject mail() {
    auto message = XSONObject::obj({{"umid", id()}, {"msgType", "CityRankRewards"}, {"timeStamp", time()}});
    message.SetField(
        "content",
        "Your city held out to the end: the rewards are yours. \\\"Well done\\\", says the council.");
    message.SetField("rewards", numbers(resources));
    return message;
  }
  XSONObject playerInfo() {
    auto info = XSONObject::obj({{"uuid", id()}, {"username", "emperor"}, {"nation", "US"}});
    for (const auto& resource : resources)
      info.SetField(resource, numbers({"curPoints", "maxPoints", "doubleUntil"}));
    info.SetField("syncKeys", XSONObject::obj());
    for (int k = 0; k < 1'500; ++k) info["syncKeys"].SetField(id(), time());
    info.SetField("dailyTask", each(numbered("task", 19), [&] { return numbers({"current", "target"}); }));
    info.SetField("king", each(numbered("policy", 30), [&] { return numbers({"mainLv", "attachLv"}, 25); }));
    return info;
  }
  XSONObject brotherhood() {
    auto section = XSONObject::obj({{"ubid", id()}, {"brotherhoodName", "The Round Table"}});
    section.SetField("members", XSONObject::obj());
    for (int k = 0; k < 100; ++k) {
      auto member = numbers({"president", "officer", "contribution", "gloryMedals", "warPoints"});
      member.SetField("memberName", "member" + std::to_string(k));
      section["members"].SetField(id(), member);
    }
    section.SetField("units", army());
    section.SetField("scrolls", each(numbered("scroll", 83), [&] { return scroll(); }));
    section.SetField("items", each(numbered("item", 200), [&] { return item(); }));
    section.SetField("BrotherhoodLv",
                     each(numbered("lv", 100), [&] { return numbers({"totalContribution"}); }));
    return section;
  }
  XSONObject cities() {
    auto cache = XSONObject::obj({{"ts", XSONObject::obj()}, {"nearby", XSONObject::obj()}});
    for (int k = 0; k < 5'000; ++k) {
      const auto city = id();
      cache["ts"].SetField(city, time());
      auto record = numbers({"la", "lo", "st", "st2", "buf", "pu2", "attackWindow"});
      record.SetField("ownerName", "player" + std::to_string(draw(9'999)));
      record.SetField("nation", "FR");
      cache["nearby"].SetField(city, record);
    }
    return cache;
  }
  XSONObject settings() {
    auto settings = each(numbered("control", 60), [&] {
      return each(numbered("th", 10), [&] { return numbers(numbered("limit", 12)); });
    });
    settings.SetField("honorControl", each(numbered("", 30), [&] {
                        return numbers({"min", "max", "limit", "reward"});
                      }));
    return settings;
  }
  XSONObject council() {
    return XSONObject::obj({{"nextElection", time()}, {"history", list(100, [&] {
                                                         return list(5, [&] {
                                                           auto seat = numbers({"rank", "civPoints", "buff"});
                                                           seat.SetField("brotherhoodName",
                                                                         "The Round Table");
                                                           return seat;
                                                         });
                                                       })}});
  }
  XSONObject report() {
    auto report =
        numbers({"stars", "oppLootMoney", "oppLootMaterial", "oppLootCivRes", "oppLootTimeSand", "expGained",
                 "attackerTotalValue", "defenderTotalValue", "attackerLostPercentage", "warValue"});
    report.SetField("urid", id());
    report.SetField("mode", "normal");
    report.SetField("handled", true);
    report.SetField("attackerName", "emperor");
    report.SetField("defenderName", "player" + std::to_string(draw(9'999)));
    for (const char* army : {"unitsLost", "defenderUnitsLost"}) report.SetField(army, numbers(types));
    for (const char* units : {"attackerUnits", "defenderUnits"}) report.SetField(units, army());
    return report;
  }
  XSONObject battles() {
    auto section = numbers({"gloryMedals", "battleCount", "lootMoney", "lootMaterial", "wonCount"});
    for (const char* reports : {"attackReports", "defenseReports"})
      section.SetField(reports, list(60, [&] { return report(); }));
    return section;
  }

  engine::Random chance_{7};
};

}  // namespace

XSONObject latePlayer() { return World().player(); }

int nodesIn(const XSONObject& tree) {
  int count = 1;
  for (const auto& [key, child] : tree) count += nodesIn(child);
  return count;
}

}  // namespace bench
