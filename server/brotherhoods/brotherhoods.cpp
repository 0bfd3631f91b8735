#include "server/brotherhoods/brotherhoods.h"

#include "data/keep_last.h"
#include "server/base/refused.h"
#include "server/sample/tables.h"
#include "server/world.h"

namespace game::server {
namespace {

constexpr const char* file = "brotherhoods.json";
constexpr int count = 12, levels = 100, mostMembers = 30, entriesKept = 50;

// Steeper from level 21 on, or one rich member could take a brotherhood to the last level in a day.
int64_t contributionOf(int level) {
  const int64_t before = level - 1, square = before * before;
  return level <= 21 ? 10000 * square : 25 * square * square;
}

// Tables that never change and are part of every member's `brotherhood` section.
XSONObject sharedTables() {
  const auto barrack = each(numbered("lv", 1, barrackLevels), [](int n) {
    return obj({{"buildMaterial", 5000 * n},
                {"buildTime", 500 * n},
                {"unlockBrotherhoodLv", n},
                {"maxPopulation", 500 * n},
                {"unlockUnit", units()[size_t(n - 1)].name}});
  });
  const auto steps = each(numbered("lv", 1, levels), [](int n) {
    return obj({{"totalContribution", contributionOf(n)}});
  });
  return obj({{"Units", unitsTable()}, {"Barrack", barrack}, {"BrotherhoodLv", steps}});
}

XSONObject scrollEntry() {
  auto entry = obj({{"power", 0}});
  fill(entry, numbered("lv", 1, 5, "Count"), 0);
  fill(entry, numbered("lv", 1, 5, "Used"), 0);
  entry.SetField("lv1Count", 20);
  return entry;
}

XSONObject memberBuffs() {
  return each(numbered("", 1, 13), [](int n) {
    return obj({{"curLv", 0},
                {"maxLv", 10},
                {"factor", 100},
                {"resType", n % 2},
                {"unlockLv", n},
                {"unlockForeignMinistryLv", 1}});
  });
}

}  // namespace

void pay(std::initializer_list<Price> prices) {
  for (const auto& price : prices)
    if (price.amount < 0 || price.stock.n() < price.amount) throw Refused("notEnough");
  for (auto price : prices) price.stock.IncNumber(-price.amount);
}

Brotherhoods::Brotherhoods(World& world)
    : world_(world), all_(world.store.read(file)), tables_(sharedTables()) {
  if (!all_.exists()) create();
  for (const auto& [ubid, own] : all_) fillMissing(own, newBrotherhood()), updateOldUnits(own["units"]);
  world.store.put(file, all_);
  // Damaged files may have cost an account but not its brotherhood, or a brotherhood but not its members.
  for (const auto& [ubid, own] : all_)
    if (const auto leader = presidentOf(own); !leader.empty() && isLost(leader)) findLeader(own);
  for (const auto& [uuid, account] : world.accounts.all())
    if (const auto own = ubidWith(uuid); account->ubid() != own)
      account->player()["interact"].SetField("ubid", own);
  world.schedule.every("applicants", 4 * hourMs, [this] { sendApplicants(); });
}

void Brotherhoods::create() {
  all_ = obj();
  constexpr std::string_view names[count] = {"Golden Horde", "Night Watch", "Sea Kings",   "Sons of Olympus",
                                             "Iron Legion",  "Red Banner",  "Silk Road",   "White Tower",
                                             "Free Lances",  "Old Guard",   "Sky Hunters", "Stone Circle"};
  const auto people = world_.opponents.computers();
  for (int k = 0; k < count; ++k) {
    // Each brotherhood has members of all strengths; the strongest one leads it.
    const auto leader = people.size() - 1 - size_t(k);
    const auto badge = obj({{"brotherhoodName", names[k]},
                            {"brotherhoodIcon", "bro" + std::to_string(k + 1)},
                            {"brotherhoodNation", world_.opponents.info(people[leader])["nation"].str()}});
    const auto brotherhood = found(badge, "Stand together, win together.", people[leader]);
    for (auto member = leader; member >= size_t(count); member -= size_t(count))
      join(brotherhood, people[member - size_t(count)]);
    auto second = brotherhood["members"][1];
    second.SetField("officer", 1);
    for (const auto& [uuid, member] : brotherhood["members"])
      contribute(brotherhood, uuid, 5000 + 10 * world_.opponents.gloryMedals(uuid));
    fillCamp(brotherhood["units"], brotherhood["barrack"]["maxPopulation"].n());
    countPopulation(brotherhood);
  }
}

// A brotherhood without members.
XSONObject Brotherhoods::newBrotherhood() const {
  auto section = obj({{"ubid", ""},
                      {"brotherhoodName", ""},
                      {"brotherhoodIcon", ""},
                      {"brotherhoodNation", ""},
                      {"brotherhoodDesc", ""},
                      {"president", ""},
                      {"lv", 1}});
  fill(section, {"totalContribution", "gloryMedals", "proPoints", "currentMember"}, 0);
  const auto entries = [&](const char* table) { return filled(world_.tables[table].keys(), scrollEntry()); };
  add(section, {{"maxMember", mostMembers},
                {"money", 50000},
                {"material", 50000},
                {"timeSand", 5000},
                {"civilizationRes", 2000},
                {"inventoryV2", true},
                {"applicants", obj()},
                {"wantedList", arr()},
                {"borrowHistory", arr()},
                {"members", obj()},
                {"units", unitsOfBarrack(1)},
                {"scrolls", entries("Scrolls")},
                {"compoundScrolls", entries("CompoundScrolls")},
                {"items", each(numbered("item", 1, int(materialNames.size())),
                               [](int n) {
                                 return obj({{"itemName", materialNames[size_t(n - 1)]}, {"count", 20}});
                               })},
                {"barrackLv", 1},
                {"barrack", obj({{"currentLv", 1}, {"maxPopulation", 500}, {"currentPopulation", 0}})},
                {"memberBuff", memberBuffs()},
                {"warStatus", 0},
                {"warUntil", 0},
                {"warHours", 0},
                {"warReports", arr()}});
  return section;
}

XSONObject Brotherhoods::found(const XSONObject& badge, const std::string& text, const std::string& founder) {
  const auto ubid = engine::guid();
  auto section = newBrotherhood();
  add(section, {{"ubid", ubid}, {"brotherhoodDesc", text}});
  add(section, badge);
  all_.SetField(ubid, section);
  join(section, founder);
  lead(section, founder);
  return section;
}

void Brotherhoods::join(const XSONObject& brotherhood, const std::string& uuid) {
  for (const auto& [ubid, other] : all_) other["applicants"].RemoveField(uuid);
  brotherhood["members"].SetField(uuid, obj({{"memberID", uuid},
                                             {"memberName", world_.opponents.info(uuid)["username"].str()},
                                             {"president", 0},
                                             {"officer", 0},
                                             {"contribution", 0},
                                             {"gloryMedals", world_.opponents.gloryMedals(uuid)},
                                             {"warPoints", 0},
                                             {"chanceLeft", 0},
                                             {"warBlock", false}}));
  brotherhood["currentMember"].SetNumber(brotherhood["members"].Count());
  if (auto* account = world_.accounts.byId(uuid))
    account->player()["interact"].SetField("ubid", brotherhood["ubid"].str());
  world_.updateOnMap(uuid, "");
}

void Brotherhoods::lead(XSONObject brotherhood, const std::string& uuid) {
  for (const auto& [id, member] : brotherhood["members"]) member["president"].SetNumber(id == uuid);
  auto leader = brotherhood["members"][uuid];
  leader.SetField("officer", 1);
  brotherhood.SetField("president", leader["memberName"].str());
}

// Makes an officer the president, a human player if possible.
void Brotherhoods::findLeader(const XSONObject& brotherhood) {
  const auto members = brotherhood["members"];
  const auto rank = [&](const std::string& id) {
    return isLost(id) ? -1 : 2 * members[id]["officer"].n() + !world_.opponents.isComputer(id);
  };
  lead(brotherhood, std::ranges::max(members.keys(), {}, rank));
}

bool Brotherhoods::isLost(const std::string& uuid) const {
  return !world_.accounts.byId(uuid) && !world_.opponents.isComputer(uuid);
}

void Brotherhoods::leave(const std::string& uuid) {
  const auto ubid = ubidOf(uuid);
  auto brotherhood = all_[ubid];
  if (!brotherhood.exists()) return;
  auto members = brotherhood["members"];
  const bool led = members[uuid]["president"].n() == 1;
  members.RemoveField(uuid);
  brotherhood["currentMember"].SetNumber(members.Count());
  if (auto* account = world_.accounts.byId(uuid)) account->player()["interact"].SetField("ubid", "");
  if (members.Count() == 0) {
    all_.RemoveField(ubid);
  } else if (led) {
    findLeader(brotherhood);
  }
  world_.updateOnMap(uuid, ubid);
}

void Brotherhoods::renamed(const std::string& uuid) {
  const auto info = world_.opponents.info(uuid);
  for (const auto& [ubid, brotherhood] : all_)
    if (brotherhood["applicants"].HasField(uuid)) apply(brotherhood, uuid);
  if (const auto own = all_[ubidOf(uuid)]; own.exists()) {
    const auto member = own["members"][uuid];
    member["memberName"].SetString(info["username"].str());
    if (member["president"].n() == 1) {
      own["president"].SetString(info["username"].str());
      own["brotherhoodNation"].SetString(info["nation"].str());
    }
  }
  world_.updateOnMap(uuid, "");
}

void Brotherhoods::apply(const XSONObject& brotherhood, const std::string& uuid) {
  const auto info = world_.opponents.info(uuid);
  brotherhood["applicants"].SetField(uuid,
                                     obj({{"applicantName", info["username"].str()},
                                          {"applicantNation", info["nation"].str()},
                                          {"applicantPrestige", info["prestige"].n()},
                                          {"applicantGloryMedals", world_.opponents.gloryMedals(uuid)}}));
}

void Brotherhoods::accept(const XSONObject& brotherhood, const std::string& uuid) {
  if (brotherhood["members"].HasField(uuid)) throw Refused("memberAlready");
  if (!brotherhood["applicants"].HasField(uuid))
    throw Refused(ubidOf(uuid).empty() ? "refused" : "joinedOthers");
  if (brotherhood["currentMember"].n() >= brotherhood["maxMember"].n()) throw Refused("noVacancy");
  join(brotherhood, uuid);
  if (auto* account = world_.accounts.byId(uuid))
    world_.mail(*account, obj({{"msgType", "BroJoined"}, {"content", brotherhood["brotherhoodName"].str()}}));
}

// Computer players apply to brotherhoods led by human players; otherwise a founder would stay alone.
void Brotherhoods::sendApplicants() {
  constexpr int mostWaiting = 3;
  engine::Random chance(world_.options.seed ^ uint64_t(world_.now()));
  for (const auto& [ubid, brotherhood] : all_) {
    if (world_.opponents.isComputer(presidentOf(brotherhood)) ||
        brotherhood["applicants"].Count() >= mostWaiting ||
        brotherhood["currentMember"].n() >= brotherhood["maxMember"].n())
      continue;
    const auto uuid = pickApplicant(chance);
    if (uuid.empty()) return;
    leave(uuid);
    apply(brotherhood, uuid);
  }
}

std::string Brotherhoods::pickApplicant(engine::Random& chance) const {
  constexpr int fewest = 5;  // nobody leaves a brotherhood that has no more members than this
  Names seekers;
  for (const auto& uuid : world_.opponents.computers()) {
    const auto own = all_[ubidOf(uuid)];
    if (!own.exists() || (own["members"].Count() > fewest && own["members"][uuid]["officer"].n() == 0 &&
                          world_.opponents.isComputer(presidentOf(own))))
      seekers.push_back(uuid);
  }
  for (const auto& [ubid, brotherhood] : all_)
    std::erase_if(seekers, [&](const auto& uuid) { return brotherhood["applicants"].HasField(uuid); });
  return seekers.empty() ? "" : seekers[size_t(chance.whole(0, int64_t(seekers.size())))];
}

void Brotherhoods::want(const XSONObject& brotherhood, const XSONObject& defenseReport,
                        const std::string& defender) {
  auto wanted = brotherhood["wantedList"];
  const auto urid = defenseReport["urid"].str();
  for (const auto& [none, entry] : wanted)
    if (entry["urid"].str() == urid) return;
  auto attacker = obj();
  for (const char* name : {"uuid", "username", "nation", "brotherhoodName", "brotherhoodIcon"})
    if (const auto member = defenseReport["attackerPlayerInfo"][name]; member.exists())
      attacker.SetField(name, member.clone());
  wanted.Add(obj({{"urid", urid},
                  {"defenderName", defender},
                  {"attackerName", defenseReport["attackerName"].str()},
                  {"attackerPlayerInfo", attacker},
                  {"broRevenged", false},
                  {"validTimestamp", world_.now()}}));
  keepLast(wanted, entriesKept);
}

void Brotherhoods::noteLoan(const XSONObject& brotherhood, const std::string& member,
                            const std::string& unitType, int64_t amount) {
  auto history = brotherhood["borrowHistory"];
  history.Add(obj({{"username", member}, {"unitType", unitType}, {"amount", amount}, {"ts", world_.now()}}));
  keepLast(history, entriesKept);
}

std::string Brotherhoods::ubidOf(const std::string& uuid) const {
  const auto* account = world_.accounts.byId(uuid);
  return account ? account->ubid() : ubidWith(uuid);
}

std::string Brotherhoods::ubidWith(const std::string& member) const {
  for (const auto& [ubid, brotherhood] : all_)
    if (brotherhood["members"].HasField(member)) return ubid;
  return {};
}

XSONObject Brotherhoods::badge(const XSONObject& brotherhood) {
  auto badge = obj();
  for (const char* name : {"brotherhoodName", "brotherhoodIcon", "brotherhoodNation"})
    badge.SetField(name, brotherhood[name].str());
  return badge;
}

std::string Brotherhoods::presidentOf(const XSONObject& brotherhood) {
  for (const auto& [uuid, member] : brotherhood["members"])
    if (member["president"].n() == 1) return uuid;
  return {};
}

int64_t Brotherhoods::countPopulation(const XSONObject& brotherhood) {
  int64_t sum = 0;
  for (const auto& type : unitTypes) {
    const auto unit = brotherhood["units"][type];
    sum += unit["own"].n() * unitPopulation(unitsTable(), type, unit["unitPhase"].n());
  }
  brotherhood["barrack"]["currentPopulation"].SetNumber(sum);
  return sum;
}

std::vector<Account*> Brotherhoods::people(const XSONObject& brotherhood) const {
  std::vector<Account*> people;
  if (brotherhood.exists())
    for (const auto& uuid : brotherhood["members"].keys())
      if (auto* account = world_.accounts.byId(uuid)) people.push_back(account);
  return people;
}

XSONObject Brotherhoods::badgeOf(const std::string& uuid) const {
  const auto brotherhood = all_[ubidOf(uuid)];
  return brotherhood.exists() ? badge(brotherhood) : XSONObject();
}

int64_t Brotherhoods::gloryMedals(const XSONObject& brotherhood) const {
  int64_t sum = 0;
  for (const auto& [uuid, member] : brotherhood["members"]) sum += world_.opponents.gloryMedals(uuid);
  return sum;
}

Points Brotherhoods::byHonour() const {
  Points all;
  for (const auto& [ubid, brotherhood] : all_) all.emplace_back(ubid, gloryMedals(brotherhood));
  return bestFirst(std::move(all));
}

XSONObject Brotherhoods::current(std::string_view ubid) const {
  const auto ofToday = [this](std::string_view id) {
    auto section = all_[id].clone();
    section.SetField("gloryMedals", gloryMedals(section));
    for (const auto& [uuid, member] : section["members"])
      member["gloryMedals"].SetNumber(world_.opponents.gloryMedals(uuid));
    return section;
  };
  auto section = ofToday(ubid);
  if (auto enemy = section["oppBro"]; enemy.exists()) {
    const auto latest = ofToday(enemy["ubid"].str());
    for (const char* name : {"lv", "totalContribution", "gloryMedals", "members"})
      enemy.SetField(name, latest[name]);
  }
  return section;
}

XSONObject Brotherhoods::whole(std::string_view ubid) const {
  if (!all_[ubid].exists()) return obj();
  auto section = current(ubid);
  add(section, tables_);
  return section;
}

void Brotherhoods::contribute(XSONObject brotherhood, const std::string& uuid, int64_t points) {
  brotherhood["members"][uuid]["contribution"].IncNumber(points);
  brotherhood["totalContribution"].IncNumber(points);
  const auto total = brotherhood["totalContribution"].n();
  auto level = brotherhood["lv"].n();
  while (level < levels && total >= contributionOf(int(level) + 1)) ++level;
  brotherhood["lv"].SetNumber(level);
}

}  // namespace game::server
